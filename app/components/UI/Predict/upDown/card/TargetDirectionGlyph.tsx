/*
 * Draws two stacked chevrons that point up or down, the upper one fainter.
 */
import Svg, { Path } from 'react-native-svg';

/** Shows whether a price is above or below its target. */
export function TargetDirectionGlyph({ direction, color }: { direction: 'up' | 'down'; color: string }) {
  const isUp = direction === 'up';
  // Each row is the height of a chevron's ends, and rise moves its tip. For 'up', the row at 8 has
  // its tip at 4. For 'down', the row at 4 has its tip at 8.
  const [rows, rise] = isUp ? [[8, 12], -4] : [[4, 8], 4];
  return (
    <Svg width={16} height={16} viewBox="0 0 16 16">
      {rows.map((y, index) => (
        <Path
          key={y}
          d={`M3 ${y}L8 ${y + rise}L13 ${y}`}
          stroke={color}
          strokeWidth={2}
          strokeLinecap="round"
          strokeLinejoin="round"
          fill="none"
          opacity={index === 0 ? 0.65 : 1}
        />
      ))}
    </Svg>
  );
}
