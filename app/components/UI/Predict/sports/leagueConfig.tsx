import type { ComponentType } from 'react';
import Svg, { Ellipse, Path } from 'react-native-svg';

type IconProps = { size: number; color: string };
export type LeagueConfig = {
  /** Drawn for each team in its colour. */
  TeamIcon?: ComponentType<IconProps>;
  /** Marks the team that has the ball. */
  PossessionIcon?: ComponentType<IconProps>;
};

const NONE: LeagueConfig = {};

/** The icons on a league's scoreboard. */
export const getLeagueConfig = (league: string): LeagueConfig =>
  Object.hasOwn(LEAGUE_CONFIGS, league) ? LEAGUE_CONFIGS[league]! : NONE;

function TeamHelmetIcon({ size, color }: IconProps) {
  return (
    <Svg width={size} height={size} viewBox="0 0 40 40" fill="none">
      <Path
        d="M4.5 21.5C4.5 12 11.5 5.5 20.5 5.5c8.6 0 14.6 5.6 15 13.4l-11.6 1.4c-1.5.2-2.3 1.7-1.7 3.1l2.3 5.3c.6 1.4-.4 2.8-1.9 2.8H12c-4.6 0-7.5-4.3-7.5-10z"
        fill={color}
      />
      <Path
        d="M23.6 24.2l11.9-1.4v7.2a4 4 0 0 1-4 4h-4.3M35.4 27.6l-10-.1M30.4 23.6v10.2"
        stroke={color}
        strokeWidth={1.8}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
      <Path d="M11 10.5C14.8 8 19.4 7.5 24 8.8" stroke="#fff" strokeWidth={2.2} strokeLinecap="round" opacity={0.75} />
      <Ellipse cx={15.5} cy={22.5} rx={2} ry={2} fill="#fff" opacity={0.75} />
    </Svg>
  );
}

function PossessionFootballIcon({ size, color }: IconProps) {
  return (
    <Svg width={size} height={size} viewBox="0 0 16 16" fill="none">
      <Path d="M2.2 13.8C1.4 8.2 3.4 2.6 13.8 2.2 14.6 7.8 12.6 13.4 2.2 13.8z" fill={color} />
      <Path d="M5.8 10.2l4.4-4.4M6.6 7.6l1.8 1.8M7.9 6.3l1.8 1.8" stroke="#fff" strokeWidth={1} strokeLinecap="round" />
    </Svg>
  );
}

const LEAGUE_CONFIGS: Readonly<Record<string, LeagueConfig>> = {
  nfl: { TeamIcon: TeamHelmetIcon, PossessionIcon: PossessionFootballIcon },
};
