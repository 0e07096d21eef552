"""Reads a text score and plays it as a musician would: notes -> timed events. README.md tells how a score is laid out."""
import os, re, sys
from random import Random
import numpy as np

RATE = 44100                                            # samples a second
MARKS = dict(pp=46, p=58, mp=70, mf=82, f=94, ff=106)   # dynamics as velocities
ROOT = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', '..')
NOTE = re.compile(r'[A-G][#b]?\d')
CHORDS = {'': '0 4 7', '6': '4 9 7 0', '69': '4 9 2 7', 'maj7': '4 11 7 0', 'maj9': '4 11 2 7', 'add9': '4 2 7 0',
          'm': '0 3 7', 'm6': '3 9 7 0', 'm7': '3 10 7 0', 'm9': '3 10 2 7', 'mmaj7': '3 11 7 0', 'm7b5': '3 10 6 0',
          '7': '4 10 7 0', '9': '4 10 2 7', '13': '4 10 9 2', '7b9': '4 10 1 7', '7#11': '4 10 6 0', '7b13': '4 10 8 0',
          'sus': '0 5 7', '7sus': '5 10 7 0', '9sus': '5 10 2 7', 'dim7': '3 9 6 0', 'aug': '0 4 8', '5': '0 7'}


# ---------------------------------------------------------------- reading
def pitch(note):
    return 12 * int(note[-1]) + 12 + 'C D EF G A B'.index(note[0]) + note.count('#') - note.count('b')


def transpose(bar, semitones):
    def move(note):
        key = pitch(note[0]) + semitones
        return 'C C# D D# E F F# G G# A A# B'.split()[key % 12] + str(key // 12 - 1)
    return NOTE.sub(move, bar)


def chord(name):
    """-> pitch class of the bass, pitch classes of the chord with the most telling first"""
    root, kind, bass = re.fullmatch(r'([A-G][#b]?)([^/]*)/?(.*)', name).groups()
    return pitch((bass or root) + '0') % 12, [(pitch(root + '0') + int(i)) % 12 for i in CHORDS[kind].split()]


def names():
    """the scores there are: menu, lobby, forest ..."""
    return sorted(file[:-4] for file in os.listdir(os.path.join(ROOT, 'src/assets/music')))


def track(song):
    """where the game looks for the rendered track"""
    return os.path.join(ROOT, 'MUSICAS_MAPAS_ANDROID', song['track'])


def read(name):
    path = os.path.join(ROOT, 'src/assets/music', name + '.txt')
    song = dict(title='', track='', key='', tempo=100, beats=4, grid=4, room=1.5, loud=-16, fade=0, parts={}, bars=[])
    sections, lines = {}, None
    for text in open(path, encoding='utf-8'):
        word, _, rest = re.sub(r'(^|\s)//.*', '', text).strip().partition(' ')
        rest = rest.strip()
        if not word:
            continue
        if word[0] == '[':                              # [B], or [A2 = A] which starts with all lines of A
            name, *parent = re.findall(r'\w+', word + rest)
            old = sections.get(*parent) if parent else {}
            lines, written = dict(old), set()
            sections[name] = lines
        elif word == 'part':                            # part name sound level pan room option=value ...
            name, sound, level, pan, room, *options = rest.split()
            song['parts'][name] = dict(sound=sound, level=float(level), pan=float(pan), room=float(room),
                                       **dict(option.split('=') for option in options))
        elif lines is None:
            lists, texts = ('groove', 'form'), ('title', 'track', 'key')
            song[word] = rest.split() if word in lists else rest if word in texts else float(rest)
        elif rest.startswith('as '):                    # as flute -12: doubles another part, so many semitones away
            _, other, semitones = rest.split()
            lines[word] = [transpose(bar, int(semitones)) for bar in lines[other]]
        else:
            bars = lines[word] if word in written else []
            written.add(word)
            for bar in map(str.strip, rest.strip('| ').split('|')):
                if bar[:1] == '%':                      # the bar before once more; %3: three times
                    bars += bars[-1:] * int(bar[1:] or 1)
                else:                                   # =: the bar that stands here in the section taken over
                    bars.append(old[word][len(bars) % len(old[word])] if bar == '=' else bar)
            lines[word] = bars
    for name in song['form']:                           # song['bars']: one dictionary a bar, line name -> text
        size = len(sections[name]['chords'])
        for line, bars in sections[name].items():
            if size % len(bars):
                sys.exit(f'{path}: section {name}, {line}: {len(bars)} bars do not fill {size}')
        song['bars'] += [dict({k: v[i % len(v)] for k, v in sections[name].items()}, section=name) for i in range(size)]
    return song


# ---------------------------------------------------------------- from text to notes
def is_drum(part):
    return part['sound'].startswith('drum:')


def chord_at(song, step):
    bar, inside = divmod(step / song['beats'] / song['grid'], 1)
    chords = song['bars'][int(bar) % len(song['bars'])]['chords'].split()
    return chords[int(inside * len(chords))]


def voicing(tones, before, centre):
    """the chord's notes near `centre` that move least from the chord before"""
    choices = []
    for low in range(centre - 9, centre + 4):
        notes = sorted(low + (tone - low) % 12 for tone in tones)
        if notes[1] - notes[0] > 1:                     # no semitone at the bottom
            moves = sum(abs(a - b) for a, b in zip(notes, before or notes))
            choices.append((moves + .8 * abs(sum(notes) / len(notes) - centre), notes))
    return min(choices)[1]


def words_of(bar, steps, drum):
    """-> one note, stroke, rest or hold after the other, with its length in steps"""
    if drum or not (NOTE.search(bar) or ':' in bar):    # a pattern: its characters share the bar equally
        bar = bar.replace(' ', '')
        return [(c, steps / len(bar)) for c in bar]
    words, length = [], 1 if ':' in bar else steps / len(bar.split())
    for word in bar.split():                            # C5:3 lasts three steps; a length holds until the next one
        word, _, number = word.partition(':')
        length = float(number or length)
        words += [(word, length)] if NOTE.search(word) or len(word) == 1 else [(c, 1) for c in word]
    return words


def notes_of(song, name):
    """-> [start, length (both in steps), key, loudness added, text] for every note of a part"""
    part, grid, steps, notes, hand = song['parts'][name], song['grid'], song['beats'] * song['grid'], [], None
    centre, ring = pitch(part.get('around', 'E4')), float(part.get('ring', 1))
    for number, bar in enumerate(song['bars']):
        at = number * steps
        for word, length in words_of(bar.get(name, '.'), steps, is_drum(part)):
            if word == '-':
                for note in last:
                    note[1] += length
            elif is_drum(part) and word != '.':         # 1 to 9: loudness; a to i: the second drum; A to I: the third
                row = '123456789abcdefghiABCDEFGHI'.index(word)
                last = [[at, length, int(part['sound'][5:].split(',')[row // 9]), row % 9 * 11 - 35, word]]
                notes += last
            elif NOTE.search(word):
                last = [[at, length, pitch(note), 14 * word.count('!'), word] for note in NOTE.findall(word)]
                notes += last
            elif word != '.':                           # a stroke of the chord; just before a beat it takes that beat's chord
                now = chord_at(song, at + (at % grid == grid - 1))
                bass, tones = chord(now)
                hand = voicing(tones, hand, centre)
                low = centre - 12 - (centre - 12 - bass) % 12
                fifth = low + next((i for i in (7, 6, 8) if (bass + i) % 12 in tones), 7)
                fifth -= 0 if fifth < centre - 5 else 12
                keys = {'b': [low], 'f': [fifth], 'B': [low] + hand, 'x': hand, 'X': hand}
                keys = keys.get(word) or [[key + up for up in (0, 12, 24) for key in hand][int(word) - 1]]
                rings = length
                while rings < ring and chord_at(song, at + rings) == now:
                    rings += min(1, ring - rings)       # plucked strings ring on, until the chord changes
                last = [[at, rings, key, 12 * (word == 'X'), word] for key in keys]
                notes += last
            at += length
        if abs(at - (number + 1) * steps) > .01:
            sys.exit(f'{song["title"]}, {name}, bar {number + 1} ({bar["section"]}): '
                     f'{at - number * steps:g} steps, not {steps:g}: {bar[name]}')
    return notes


def perform(song, name, length):
    """adds what a player adds -> [sample, FluidSynth call, *values], for a loop of `length` samples"""
    part, grid, notes, played, events = song['parts'][name], int(song['grid']), notes_of(song, name), [], []
    steps, beat = grid * song['beats'], length / len(song['bars']) / song['beats']
    groove = [float(x) for x in song.get('groove', [100 * i / grid for i in range(grid)])] + [100]
    marks = [MARKS[bar.get('dyn', 'mf')] for bar in song['bars']]

    def when(step):                                     # steps -> samples, through the groove
        beats, inside = divmod(step / grid, 1)
        i, rest = divmod(inside * grid, 1)
        return (beats + (groove[int(i)] * (1 - rest) + groove[int(i) + 1] * rest) / 100) * beat

    for i, (at, size, key, extra, word) in enumerate(notes):
        bar, inside = divmod(at, steps)
        dice = Random(f'{name} {at} {key if is_drum(part) else 0}')     # seeded by place: an edit changes no other bar
        level = marks[int(bar)] + (marks[(int(bar) + 1) % len(marks)] - marks[int(bar)]) * inside / steps
        if is_drum(part):
            level = 66 + (level - 82) * .5
        else:                                           # strong beats, syncopations and high notes are louder
            off, near = inside % grid, [note[2] for note in notes[max(0, i - 3):i + 4]]
            level += 5 if inside == 0 else 2 if off == 0 else 4 if off + size > grid else -4
            level += .6 * (key - sum(near) / len(near))
        start = when(at) + (dice.gauss(0, .004) - float(part.get('early', 0)) / 1000) * RATE
        if word in ('x', 'X', 'B'):                     # strummed from the bottom up
            start += float(part.get('strum', 8)) / 1000 * RATE * [note[2] for note in notes if note[0] == at].index(key)
        gate = float(part.get('short', .4) if "'" in word else part.get('gate', .94))
        stop = start + max((when(at + size) - when(at)) * gate, (1 if is_drum(part) else .05) * RATE)
        played.append((start, stop, key, int(min(127, max(12, level + extra + dice.gauss(0, 3)))), word))

    following = {}
    for start, stop, key, level, word in sorted(played, reverse=True):
        stop = min(stop, following.get(key, stop)) - 64         # a key is let go before it is struck again
        following[key] = start
        mine = [(start, 'noteon', key, level), (stop, 'noteoff', key)]
        if '~' in word:                                 # slides up into the note
            mine += [(start - 64 + i * 600, 'pitch_bend', 1024 * i) for i in range(9)]
        if 'swell' in part:                             # long notes bloom and fade, with late vibrato
            long = min(1, max(0, (stop - start) / RATE - .3))
            for i in range(10):
                bloom = 16 * np.sin(np.pi * i / 8) if i < 5 else 16 - 3 * (i - 4)
                mine += [(start + (stop - start) * i / 10 - 64, 'cc', 11, int(110 + long * bloom)),
                         (start + (stop - start) * i / 10 - 64, 'cc', 1, int(float(part['swell']) * long * min(1, i / 6)))]
        shift = length if start < 0 else 0              # what comes before the loop's start comes at its end
        events += [(int(max(0, time + shift)), *rest) for time, *rest in mine]
    return events
