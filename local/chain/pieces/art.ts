/** Generated SVG drawings for NFTs, 400 units wide. */
const frame = (ground: string, body: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 400" width="400" height="400"><rect width="400" height="400" fill="${ground}"/>${body}</svg>`;

const circle = (x: number, y: number, radius: number, look: string) =>
  `<circle cx="${x}" cy="${y}" r="${radius}" ${look}/>`;

/** A sun or moon behind hills; the first colour is the sky's, the second the sun's. */
export function drawHorizon([sky, sun, ...hills]: string[], sunAt = 265): string {
  // Four hills start at heights 205, 253, 301 and 349, and their first bend goes up and down in
  // turn. Later hills are painted over earlier ones, so the colours run from far to near.
  const slopes = hills.map((color, index) => {
    const top = 205 + index * 48;
    const lift = index % 2 === 0 ? -34 : 30;
    return `<path d="M0 ${top}C70 ${top + lift} 130 ${top + 26} 200 ${top}S330 ${top + lift} 400 ${top + 14}V400H0Z" fill="${color}"/>`;
  });
  return frame(sky!, circle(sunAt, 140, 62, `fill="${sun}"`) + slopes.join(''));
}

/** Planets on orbits around a sun. */
export function drawOrbits([ground, line, sun, planet]: string[]): string {
  const ways = [54, 84, 114, 144, 174, 204, 234].map((radius) =>
    circle(200, 200, radius, `fill="none" stroke="${line}" stroke-width="2.5"`),
  );
  // The centres lie on drawn rings: 68 across and 127 up from the middle is a distance of about
  // 144, and the other two are about 114 and 84 away.
  const planets = [
    circle(268, 73, 15, `fill="${planet}"`),
    circle(90, 228, 12, `fill="${sun}"`),
    circle(270, 248, 8, `fill="${planet}"`),
  ];
  return frame(ground!, ways.join('') + circle(200, 200, 30, `fill="${sun}"`) + planets.join(''));
}

/** Quarter circles, each rotated differently. */
export function drawQuilt(colors: string[]): string {
  // With four colours, patch 5 sits at 268, 134 with ground colour 1, piece colour 11 % 4 = 3 and
  // a turn of 450 % 360 = 90 degrees. Three patches of 134 make 402, so the view box cuts off the
  // last 2 units.
  const patches = Array.from({ length: 9 }, (_, index) => {
    const [x, y] = [(index % 3) * 134, Math.floor(index / 3) * 134];
    const [ground, piece] = [colors[index % colors.length]!, colors[(index * 2 + 1) % colors.length]!];
    const turn = (index * 90) % 360;
    return `<g transform="translate(${x} ${y})"><rect width="134" height="134" fill="${ground}"/><path d="M0 0H134A134 134 0 0 1 0 134Z" fill="${piece}" transform="rotate(${turn} 67 67)"/></g>`;
  });
  return frame(colors[0]!, patches.join(''));
}

/** Arches, one inside the other. */
export function drawArches([ground, ...arches]: string[]): string {
  const bows = arches.map((color, index) => {
    // Half widths run 146, 113, 80, 47 and 14. A sixth would be negative, so five arches are the
    // limit.
    const half = 146 - index * 33;
    return `<path d="M${200 - half} 400V${204}A${half} ${half} 0 0 1 ${200 + half} 204V400Z" fill="${color}"/>`;
  });
  return frame(ground!, bows.join(''));
}

/** A flower from above. */
export function drawFlower([ground, petal, heart]: string[], petals = 9): string {
  // Nine petals stand 40 degrees apart. Their inner tips are 28 units from the middle, so the
  // heart, drawn last with radius 30, covers them.
  const leaves = Array.from(
    { length: petals },
    (_, index) =>
      `<ellipse cx="200" cy="104" rx="36" ry="68" fill="${petal}" fill-opacity="0.7" transform="rotate(${(360 / petals) * index} 200 200)"/>`,
  );
  return frame(ground!, leaves.join('') + circle(200, 200, 30, `fill="${heart}"`));
}
