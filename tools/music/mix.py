"""Plays a score with FluidSynth and mixes it into a loop without a seam, or into a piece that ends."""
import ctypes, os, subprocess, sys, wave
from concurrent.futures import ThreadPoolExecutor
import numpy as np
from score import RATE, perform, read, track

FONT = b'/usr/share/sounds/sf3/MuseScore_General_Full.sf3'
TAIL = 8                                                # seconds kept for what rings on after the loop's end
BANDS = 1000 * 2 ** (np.arange(-13, 13) / 3)            # third-octaves from 50 Hz to 16 kHz
USUAL = np.interp(np.log(BANDS), np.log([50, 80, 160, 400, 1000, 2500, 5000, 10000, 16000]),
                  [-5, 0, 0, -2, -5, -8, -12, -17, -25])        # their usual levels in light popular music, in dB


def synthesise(song, length):
    """plays all parts at once in FluidSynth -> one stereo stem each: [part, side, sample]"""
    lib, count = ctypes.CDLL('libfluidsynth.so.3'), len(song['parts'])
    lib.new_fluid_settings.restype = lib.new_fluid_synth.restype = ctypes.c_void_p
    settings = ctypes.c_void_p(lib.new_fluid_settings())
    for key, value in {'audio-channels': count, 'audio-groups': count, 'midi-channels': -(-count // 16) * 16,
                       'polyphony': 2048, 'reverb.active': 0, 'chorus.active': 0, 'dynamic-sample-loading': 1}.items():
        lib.fluid_settings_setint(settings, b'synth.' + key.encode(), value)
    synth = ctypes.c_void_p(lib.new_fluid_synth(settings))
    font, events, at = lib.fluid_synth_sfload(synth, FONT, 1), [], 0
    for i, (name, part) in enumerate(song['parts'].items()):
        sound = '128:' + part.get('kit', '0') if part['sound'].startswith('drum:') else part['sound']
        bank, program = ('0:' + sound).split(':')[-2:]  # 73 or, from another bank, 8:24
        if lib.fluid_synth_program_select(synth, i, font, int(bank), int(program)):
            sys.exit(f'{name}: the soundfont has no sound {sound}')
        events += [(time, call, i, *values) for time, call, *values in perform(song, name, length)]
    out = np.zeros((2, count, length + TAIL * RATE // 64 * 64), 'f4')
    for time, call, *values in sorted(events, key=lambda e: (e[0], e[1] != 'noteoff')) + [(out.shape[2], None)]:
        end = min(time // 64 * 64, out.shape[2])        # FluidSynth works in blocks of 64 samples
        if end > at:
            sides = [(ctypes.c_void_p * count)(*[stem[at:].ctypes.data for stem in side]) for side in out]
            lib.fluid_synth_nwrite_float(synth, end - at, *sides, None, None)
            at = end
        if call:
            getattr(lib, 'fluid_synth_' + call)(synth, *values)
    return out.transpose(1, 0, 2)


# ---------------------------------------------------------------- mixing: every effect runs in a circle, so there is no seam
def ear(f):
    """how much each frequency counts for loudness (the K curve of ITU-R BS.1770)"""
    s, h = 1j * f / 1681.97, 1j * f / 38.135
    return abs((1.58486 * s**2 + 1.25872 * s / .70718 + 1) / (s**2 + s / .70718 + 1) * h**2 / (h**2 + h / .50033 + 1))


def frequencies(length):
    return np.maximum(np.fft.rfftfreq(length, 1 / RATE), 1e-3)


def loudness(x):
    """in LUFS"""
    y = np.fft.irfft(np.fft.rfft(x) * ear(frequencies(x.shape[1])), x.shape[1])
    tenths = (y[:, :y.shape[1] // 4410 * 4410]**2).sum(0).reshape(-1, 4410).mean(1)
    blocks = sum(np.roll(tenths, i) for i in range(4)) / 4
    blocks = blocks[blocks > 10**-6.93]
    return -.691 + 10 * np.log10(blocks[blocks > blocks.mean() / 10].mean())


def balance(X, f):
    """third-octave levels in dB above the usual ones"""
    levels = [(abs(X[:, (f >= b / 2**(1 / 6)) & (f < b * 2**(1 / 6))])**2).sum() for b in BANDS]
    off = 10 * np.log10(np.array(levels) + 1e-9) - USUAL
    return off - off[2:22].mean()


def smooth(x, n):
    """moving average over n samples"""
    c = np.cumsum(np.concatenate([x[-n:], x, x[:n]]))
    return (c[n + n // 2:][:len(x)] - c[n // 2:][:len(x)]) / n


def reverb(seconds, f, length):
    """a room made of fading noise, darker as it fades -> one spectrum a side"""
    time, sides = np.arange(int(seconds * 1.3 * RATE)) / RATE, []
    for side in (1, 2):
        noise = np.random.default_rng(side).normal(size=(2, len(time))) * np.minimum(1, time / .02)
        long, short = np.fft.rfft(noise * np.exp(-6.9 * time / [[seconds], [seconds * .45]]), length)
        h = (long + short * (f / 1800)**2) / (1 + (f / 1800)**2) / (1 + (f / 7000)**4) / (1 + (220 / f)**4)
        sides.append(h * np.exp(-2j * np.pi * f * .018) / np.sqrt((abs(h)**2).mean()))
    return np.array(sides)


def mix(song, stems, length):
    f, beat = frequencies(length), length / len(song['bars']) / song['beats']
    weight = ear(f)

    def strip(part, stem):                              # one part: echo, filters, level, place
        x = stem[:, :length].astype('f8')
        x[:, :stem.shape[1] - length] += stem[:, length:]       # what rings on after the end sounds at the start
        blocks = (x[:, :length // 8820 * 8820]**2).sum(0).reshape(-1, 8820).mean(1)
        busy = (blocks > np.quantile(blocks, .98) / 20).mean()  # the share of the time in which it plays
        if 'echo' in part:                              # three repeats from side to side, so many beats apart
            x = x + sum(np.roll(x[::(-1)**i], int(i * float(part['echo']) * beat), 1) * .4**i for i in (1, 2, 3))
        X = np.fft.rfft(x) / (1 + (float(part.get('low', 30)) / f)**4)**.5 / (1 + (f / float(part.get('high', 18000)))**4)**.5
        power = 2 * (abs(X * weight)**2).sum() / length**2 / max(busy, 1e-9)
        angle = (part['pan'] / 100 + 1) * np.pi / 4
        return X * 10**(part['level'] / 20) / max(power, 1e-12)**.5 * np.array([[np.cos(angle)], [np.sin(angle)]])

    with ThreadPoolExecutor(4) as pool:
        strips = list(pool.map(strip, song['parts'].values(), stems))
    sends = sum(X.mean(0) * part['room'] for X, part in zip(strips, song['parts'].values()))
    Y = sum(strips) + reverb(song['room'], f, length) * sends
    off = np.convolve(np.pad(balance(Y, f), 2, 'edge'), np.ones(5) / 5, 'valid')
    Y *= 10**(np.interp(np.log(f), np.log(BANDS), np.clip(-.6 * off, -5, 5)) / 20)      # towards the usual balance
    y = np.fft.irfft(Y, length)
    level = 10 * np.log10(smooth(smooth((y**2).sum(0), 4410), 4410) + 1e-9)
    y *= 10**(-.35 * np.clip(level - level.mean(), -9, 20) / 20)                        # gentle compression, 1.5:1
    for _ in range(2):                                  # to the wanted loudness, then hold the peaks under -2 dB
        y *= 10**((song['loud'] - loudness(y)) / 20)
        gain = np.minimum(1, .79 / abs(y).max(0).reshape(-1, 64).max(1))
        gain = smooth(np.min([np.roll(gain, i) for i in range(-6, 7)], 0), 9)
        y *= np.interp(np.arange(length), np.arange(-1, len(gain) + 1) * 64 + 32, np.r_[gain[-1], gain, gain[0]])
    return y


def render(song):
    length = len(song['bars']) * song['beats'] * 60 / song['tempo'] * RATE
    if song['fade']:
        return ending(song, round(length))
    sizes = (64 * 2**a * 3**b * 5**c * 7**d for a in range(20) for b in range(9) for c in range(7) for d in range(6))
    length = min(sizes, key=lambda size: abs(size - length))    # quick to transform; moves the tempo by 0.2 % at most
    return mix(song, synthesise(song, length), length)


def ending(song, length):
    """a piece that ends: one more bar, in which nobody plays, takes up the echo and is cut off"""
    bars, fade = song['bars'], round(song['fade'] * RATE)
    song = dict(song, bars=bars + [dict(bars[-1], **dict.fromkeys(song['parts'], '.'))])
    circle = round(length * (1 + 1 / len(bars)) / 64) * 64
    y = mix(song, synthesise(song, circle), circle)[:, :length]
    y[:, -fade:] *= np.cos(np.linspace(0, np.pi / 2, fade))**2
    return y


def write(song, path):
    os.makedirs(os.path.dirname(path) or '.', exist_ok=True)
    samples = (render(song).T * 32767).round().astype('<i2').tobytes()
    if path.endswith('.wav'):
        with wave.open(path, 'wb') as file:
            file.setparams((2, 2, RATE, 0, 'NONE', ''))
            return file.writeframes(samples)
    subprocess.run(['oggenc', '-Q', '-r', '-B16', '-C2', f'-R{RATE}', '-q4', '-s1', '-t', song['title'], '-o', path, '-'],
                   input=samples, check=True)


def sound(song):
    """the rendered track: [side, sample]"""
    path = track(song)
    if path.endswith('.wav'):
        with wave.open(path) as file:
            raw = file.readframes(file.getnframes())
    else:
        raw = subprocess.run(['oggdec', '-Q', '-R', '-o', '-', path], capture_output=True, check=True).stdout
    return np.frombuffer(raw, '<i2').reshape(-1, 2).T / 32768
