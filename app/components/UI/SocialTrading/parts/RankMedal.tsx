import { fontFace } from '@nembra/design-system';
import { memo } from 'react';
import Svg, { Path, Text as SvgText } from 'react-native-svg';
import { isTopRank } from '../leaderboard/ranking';

/** The shapes differ, not only the colours: gold has two points at the bottom, silver one, bronze none. */
const MEDALS = {
  1: { fill: '#f0b354', d: 'M3 1h18a2 2 0 0 1 2 2v25l-5.5-5L12 28l-5.5-5L1 28V3a2 2 0 0 1 2-2z' },
  2: { fill: '#c6cbd3', d: 'M3 1h18a2 2 0 0 1 2 2v19l-11 7-11-7V3a2 2 0 0 1 2-2z' },
  3: { fill: '#dd9f78', d: 'M3 1h18a2 2 0 0 1 2 2v21a2 2 0 0 1-2 2H3a2 2 0 0 1-2-2V3a2 2 0 0 1 2-2z' },
} as const;

export type RankMedalProps = { rank: number; size?: number; testID?: string };

/** The medal of one of the top three traders; renders nothing for the others. */
export const RankMedal = memo(function RankMedal({ rank, size = 30, testID }: RankMedalProps) {
  if (!isTopRank(rank)) return null;
  const { fill, d } = MEDALS[rank as keyof typeof MEDALS];
  return (
    <Svg width={size * 0.8} height={size} viewBox="0 0 24 30" testID={testID ?? `rank-medal-${rank}`}>
      <Path d={d} fill={fill} />
      <SvgText x={12} y={18} fontSize={13} fontFamily={fontFace({ weight: 'bold' })} textAnchor="middle" fill="#14161c">
        {rank}
      </SvgText>
    </Svg>
  );
});
