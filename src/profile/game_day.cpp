/*
 * Counts calendar days from 1970, so that dates are compared as whole numbers. GameDay.update()
 * shifts the device's date by the correction before it looks for a new day. correct() changes only
 * that shift, which takes effect at the next update().
 */
#include "profile/game_day.h"

#include <chrono>
#include <cstdio>

using std::chrono::sys_days;
using std::chrono::year_month_day;

static year_month_day calendar(int year, int month, int day) {
  return {std::chrono::year(year), std::chrono::month(unsigned(month)), std::chrono::day(unsigned(day))};
}

Date::Date(const Day& day)
    : _days(int(sys_days(calendar(day.year, day.month, day.day)).time_since_epoch().count())) {}

std::optional<Date> Date::read(const std::string& key) {
  const std::string text = trimmed(key);
  int year = 0, month = 0, day = 0, length = 0;
  if (std::sscanf(text.c_str(), "%4d-%2d-%2d%n", &year, &month, &day, &length) != 3) return {};
  const bool is_date = year > 0 && month > 0 && day > 0 && calendar(year, month, day).ok();
  const Date date = is_date ? Date(Day{year, month, day}) : Date();
  // The date is written again and compared, so "2026-1-8" or anything after the day is refused.
  return is_date && date.key() == text ? std::optional(date) : std::nullopt;
}

std::string Date::key() const {
  const year_month_day date{sys_days(std::chrono::days(_days))};
  return format_text("{:04}-{:02}-{:02}", int(date.year()), unsigned(date.month()), unsigned(date.day()));
}
std::string Date::week_key() const {
  return "WEEK_" + (*this + -weekday()).key();
}
int Date::weekday() const {
  // The second step keeps days before 1970 in range: day -4 gives -1, then 6, a Sunday.
  return ((_days + 3) % 7 + 7) % 7;  // 1970 began on a Thursday
}
Date Date::operator+(int days) const {
  Date date;
  date._days = _days + days;
  return date;
}

bool GameDay::update(Date device) {
  const Date date = device + correction;
  // Yesterday is passed over too, and today stays, so going back a day and forward again begins
  // nothing.
  if (today && (date == *today || date == *today + -1)) return false;
  const bool is_new = today.has_value();
  today = date;
  return is_new;
}

void GameDay::correct(Date server, Date device) {
  // If the server has the 10th and the device the 7th, the correction becomes 3.
  if (std::abs(server - (device + correction)) > 1) correction = server - device;
}
