/** Cutting texts to a width in pixels, never between a letter and the marks that belong to it. */

const [letters, words] = [makeSegmenter('grapheme'), makeSegmenter('word')];

function makeSegmenter(granularity: 'grapheme' | 'word'): Intl.Segmenter | null {
  try {
    return new Intl.Segmenter('th', { granularity });
  } catch {
    // Older web views have none.
    return null;
  }
}

const partsOf = (segmenter: Intl.Segmenter, text: string) =>
  Array.from(segmenter.segment(text), (part) => part.segment);

/** The characters of a text as a reader sees them. */
export const graphemes = (text: string): string[] => (letters ? partsOf(letters, text) : Array.from(text));

/** Thai, Lao, Burmese and Khmer have blanks between phrases only, not between words. */
const PHRASES = /[\u0e00-\u0eff\u1000-\u109f\u1780-\u17ff]/;

/** A line's CSS space between letters; none where marks stand over and under them, which it would tear apart. */
export const letterSpacing = (text: string, px: number): string => (PHRASES.test(text) ? 'normal' : `${px}px`);

/** The parts of a text between which a line may end. */
function tokensOf(text: string): string[] {
  if (words && PHRASES.test(text)) return partsOf(words, text);
  return /\s/.test(text) ? text.split(/(\s+)/) : graphemes(text);
}

/** The text, or as much of it as fits with "…" behind it. The caller has set the font. */
export function fitText(g: CanvasRenderingContext2D, text: string | null | undefined, maxWidth: number): string {
  const whole = text ?? '';
  if (g.measureText(whole).width <= maxWidth) return whole;
  const all = graphemes(whole);
  const cut = (count: number) => `${all.slice(0, count).join('')}…`;
  let fits = 0;
  let most = all.length;
  while (fits < most) {
    const count = Math.ceil((fits + most) / 2);
    if (g.measureText(cut(count)).width <= maxWidth) fits = count;
    else most = count - 1;
  }
  return cut(fits);
}

/**
 * The text in lines no wider than `maxWidth`: broken between words, or anywhere in Chinese. What does not fit into
 * `maxLines` is cut off with "…".
 */
export function wrapText(
  g: CanvasRenderingContext2D,
  text: string | null | undefined,
  maxWidth: number,
  maxLines = 2,
): string[] {
  const lines = (text ?? '').split(/\r\n|\r|\n/).flatMap((paragraph) => wrapParagraph(g, paragraph, maxWidth));
  const filled = lines.filter((line, i) => i === 0 || line !== '');
  if (filled.length <= maxLines) return filled;
  const rest = filled.slice(maxLines - 1).join(' ');
  return [...filled.slice(0, maxLines - 1), fitText(g, rest, maxWidth)];
}

function wrapParagraph(g: CanvasRenderingContext2D, paragraph: string, maxWidth: number): string[] {
  const fits = (part: string) => g.measureText(part).width <= maxWidth;
  const lines: string[] = [];
  let line = '';
  for (const token of tokensOf(paragraph)) {
    const blank = token.trim() === '';
    if (blank && line === '') continue;
    if (fits(line + token)) {
      line += token;
      continue;
    }
    if (line !== '') lines.push(line.trimEnd());
    line = '';
    if (blank) continue;
    if (fits(token)) {
      line = token;
      continue;
    }
    for (const letter of graphemes(token)) {
      if (line !== '' && !fits(line + letter)) {
        lines.push(line);
        line = '';
      }
      line += letter;
    }
  }
  lines.push(line.trimEnd());
  return lines;
}

/**
 * Sets a bold font in which a line gets no wider than `maxWidth`, and gives the line: long texts get smaller before they
 * get shorter. `tail`, such as a countdown, stays whole.
 */
export function fitLine(g: CanvasRenderingContext2D, text: string, size: number, maxWidth: number, tail = ''): string {
  let px = size;
  const font = () => (g.font = `bold ${px}px system-ui, sans-serif`);
  font();
  while (px > 0.65 * size && g.measureText(text + tail).width > maxWidth) {
    px -= 0.04 * size;
    font();
  }
  return fitText(g, text, maxWidth - g.measureText(tail).width) + tail;
}

/** Writes such a line. */
export function writeLine(
  g: CanvasRenderingContext2D,
  text: string,
  [x, y]: readonly [number, number],
  size: number,
  maxWidth: number,
): void {
  g.fillText(fitLine(g, text, size, maxWidth), x, y);
}
