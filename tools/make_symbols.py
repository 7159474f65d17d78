#!/usr/bin/python3
"""Makes the icon fonts in app/assets/fonts from the names in tools/symbols.txt.

Needs python3-fonttools and python3-brotli (Debian) and the npm package material-symbols:

    npm install --prefix /tmp/symbols material-symbols@0.50.0
    /usr/bin/python3 tools/make_symbols.py /tmp/symbols/node_modules/material-symbols
"""
import shutil
import sys
from pathlib import Path

from fontTools import subset
from fontTools.ttLib import TTFont
from fontTools.varLib.instancer import instantiateVariableFont

TOOLS = Path(__file__).resolve().parent
FONTS = TOOLS.parent / "app/assets/fonts"
VARIANTS = [(0, "Tandri Symbols", "TandriSymbols"), (1, "Tandri Symbols Filled", "TandriSymbolsFilled")]


def subtables(font, lookup_type):
    for lookup in font["GSUB"].table.LookupList.Lookup:
        for table in lookup.SubTable:
            table = getattr(table, "ExtSubTable", table)
            if table.LookupType == lookup_type:
                yield table


def code_points(font):
    """Symbol name -> code point. The font spells every name as a ligature."""
    points = {}
    for point, glyph in sorted(font.getBestCmap().items()):
        points.setdefault(glyph, point)
    letters = {glyph: chr(point).lower() for glyph, point in points.items()}  # shared by both cases
    names = {}
    for table in subtables(font, 4):
        for first, ligatures in table.ligatures.items():
            for ligature in ligatures:
                name = "".join(letters[glyph] for glyph in [first, *ligature.Component])
                names[name] = points.get(ligature.LigGlyph)
    return names


def use_filled_glyphs(font):
    """Some symbols have a glyph of their own for FILL 1, reached by a substitution that the
    subset drops; the character map has to lead there directly."""
    filled = {}
    for table in subtables(font, 1):
        filled.update(table.mapping)
    for table in font["cmap"].tables:
        if table.isUnicode():
            table.cmap = {point: filled.get(glyph, glyph) for point, glyph in table.cmap.items()}


def rename(font, family, file_name):
    font["name"].names = [n for n in font["name"].names if n.nameID == 0]
    texts = {1: family, 2: "Regular", 3: file_name, 4: family, 5: "Version 1.0", 6: file_name}
    for name_id, text in texts.items():
        font["name"].setName(text, name_id, 3, 1, 0x409)


def make_lines_as_high_as_symbols(font):
    """Every symbol fills its em; a text item of one symbol is then exactly as large as the symbol."""
    em = font["head"].unitsPerEm
    header, windows = font["hhea"], font["OS/2"]
    header.ascent = windows.sTypoAscender = windows.usWinAscent = em
    header.descent = windows.sTypoDescender = windows.usWinDescent = 0


def main():
    if len(sys.argv) != 2:
        sys.exit(__doc__)
    package = Path(sys.argv[1])
    source = package / "material-symbols-rounded.woff2"
    wanted = (TOOLS / "symbols.txt").read_text().split()

    known = code_points(TTFont(source))
    unknown = [name for name in wanted if known.get(name) is None]
    if unknown:
        sys.exit("tools/symbols.txt names symbols the font does not have: " + ", ".join(unknown))

    FONTS.mkdir(parents=True, exist_ok=True)
    for fill, family, file_name in VARIANTS:
        font = TTFont(source, recalcTimestamp=False)
        if fill:
            use_filled_glyphs(font)
        options = subset.Options(layout_features=[], name_IDs=["*"], notdef_outline=True)
        subsetter = subset.Subsetter(options)
        subsetter.populate(unicodes=[known[name] for name in wanted])
        subsetter.subset(font)
        font = instantiateVariableFont(font, {"FILL": fill, "wght": 400, "GRAD": 0, "opsz": 24})
        make_lines_as_high_as_symbols(font)
        rename(font, family, file_name)
        font.flavor = None
        font.save(FONTS / f"{file_name}.ttf")

    (FONTS / "symbols.tsv").write_text("".join(f"{name}\t{known[name]:x}\n" for name in sorted(wanted)))
    shutil.copyfile(package / "LICENSE", FONTS / "LICENSE-symbols.txt")


if __name__ == "__main__":
    main()
