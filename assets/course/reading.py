"""Reads what people write for the course, in source/, and tells what goes wrong with its file and line."""
import glob
import os
import re
import traceback
from contextlib import contextmanager

HERE = os.path.dirname(os.path.abspath(__file__))


def decoded(path):
    """A text as it was written. Many editors put a mark before the first letter."""
    if not os.path.exists(path):
        raise SystemExit(f'! {os.path.relpath(path, HERE)} is missing')
    with open(path, 'rb') as f:
        saved = f.read()
    try:
        return saved.decode('utf-8-sig')
    except UnicodeDecodeError as error:
        n = saved.count(b'\n', 0, error.start) + 1
        raise SystemExit(f'! {os.path.relpath(path, HERE)}, line {n}: this is no UTF-8; save the text as UTF-8')


def slip(error):
    """What an error says to somebody who writes a text and no program."""
    if isinstance(error, NameError):
        return f'{error}; a text stands between quotes'
    return f'there is no {error}' if isinstance(error, KeyError) else error


@contextmanager
def in_line(file, n, line):
    """Whatever goes wrong with a line is told with its place."""
    try:
        yield
    except Exception as error:
        raise SystemExit(f'! {file}, line {n}: {slip(error)}\n  {line}')


@contextmanager
def in_data_py():
    """data.py is Python: whatever a slip in one of its tables makes of it is told with its line."""
    try:
        yield
    except SyntaxError as error:
        decoded(os.path.join(HERE, 'source', 'data.py'))
        n, what, line = error.lineno, error.msg, error.text or ''
    except Exception as error:
        places = [at for at in traceback.extract_tb(error.__traceback__) if at.filename.endswith('data.py')]
        if not places:
            raise
        n, what, line = places[-1].lineno, slip(error), places[-1].line
    else:
        return
    raise SystemExit(f'! source/data.py, line {n}: {what}\n  {line.strip()}')


with in_data_py():
    import source.data as data


def no_table(name):
    raise SystemExit(f'! source/data.py has no table {name}')


# Whoever asks for one that isn't there ends here.
data.__getattr__ = no_table
LANGUAGES = [code for code, *_ in data.FLAGS]
TEXTS = ('about', 'hint', 'riddle', 'grammar')  # what an adventure is said to be, outside of it


def names_in(folder, pattern):
    """Without the hidden ones that editors put beside what is open."""
    return sorted(glob.glob(pattern, root_dir=folder, recursive=True))


def read(name):
    """The lines of a text in source/, with their numbers."""
    lines = enumerate(re.split('\r\n?|\n', decoded(os.path.join(HERE, 'source', name))), 1)
    return [(n, with_apostrophes(line.rstrip())) for n, line in lines if line.strip() and not line.startswith('#')]


def with_apostrophes(line):
    """Many editors write That’s. What closes a ‘quotation’ stays."""
    return line if '‘' in line else line.replace('’', "'")


def table_of(name, separator, columns, most=0):
    """The cells of each line of a table."""
    rows = []
    for n, line in read(name):
        rows.append(line.split(separator, most - 1))
        with in_line('source/' + name, n, line):
            parts, between = len(rows[-1]), separator.replace('\t', 'tab')
            assert columns <= parts <= (most or columns), f'{parts} parts between "{between}", not {columns}'
    return rows


def gendered(text, male):
    """{o/a}: the first for a player who is a man, the second for a woman."""
    return re.sub(r'\{([^{}/]*)/([^{}]*)\}', r'\1' if male else r'\2', text)


def both(text, between=' = '):
    """English and Spanish."""
    english, _, spanish = text.partition(between)
    assert not re.search('[{}]', gendered(english + spanish, True)), 'braces hold a form for a man and a woman, {o/a}'
    for sign in ('=', '|', '>>', '->'):
        assert sign not in english + spanish, f'"{sign}" has no blank on both sides, or begins no other part here'
    return english.strip(), spanish.strip()
