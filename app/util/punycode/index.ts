/** Whether a URL's host is plain ASCII. Other letters can imitate a well-known name. */
export function isValidASCIIURL(url: string): boolean {
  return isAscii(HOST.exec(url)?.[2] ?? url);
}

/** Writes a URL's host in punycode, which the phone's own `URL` does not do. */
export function toPunycodeURL(url: string): string {
  return url.replace(HOST, (_, start: string, host: string) => {
    const labels = host
      .normalize('NFKC')
      .toLowerCase()
      .split(/[.\u3002]/);
    return start + labels.map((label) => (isAscii(label) ? label : `xn--${encodeLabel(label)}`)).join('.');
  });
}

const HOST = /^((?:[a-z][a-z\d+.-]*:\/\/)?(?:[^/\\?#]*@)?)([^/\\?#:]*)/i;

const isAscii = (text: string) => [...text].every((letter) => letter.charCodeAt(0) < 0x80);

// RFC 3492, section 6.3.
function encodeLabel(label: string): string {
  const points = [...label].map((letter) => letter.codePointAt(0) as number);
  const basic = [...label].filter(isAscii).join('');
  let output = basic ? `${basic}-` : '';
  let handled = basic.length;
  let bias = 72;
  let delta = 0;
  let point = 0x80;
  while (handled < points.length) {
    const next = Math.min(...points.filter((other) => other >= point));
    delta += (next - point) * (handled + 1);
    for (const other of points) {
      if (other < next) delta += 1;
      if (other !== next) continue;
      output += encodeNumber(delta, bias);
      bias = adaptBias(delta, handled + 1, handled === basic.length);
      delta = 0;
      handled += 1;
    }
    delta += 1;
    point = next + 1;
  }
  return output;
}

const DIGITS = 'abcdefghijklmnopqrstuvwxyz0123456789';

function encodeNumber(number: number, bias: number, place = 36): string {
  const threshold = Math.min(Math.max(place - bias, 1), 26);
  if (number < threshold) return DIGITS.charAt(number);
  const rest = number - threshold;
  const base = 36 - threshold;
  return DIGITS.charAt(threshold + (rest % base)) + encodeNumber(Math.floor(rest / base), bias, place + 36);
}

function adaptBias(delta: number, count: number, isFirst: boolean): number {
  let scaled = Math.floor(delta / (isFirst ? 700 : 2));
  scaled += Math.floor(scaled / count);
  let bias = 0;
  for (; scaled > 455; bias += 36) scaled = Math.floor(scaled / 35);
  return bias + Math.floor((36 * scaled) / (scaled + 38));
}
