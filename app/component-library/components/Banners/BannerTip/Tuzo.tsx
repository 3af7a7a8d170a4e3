import { useThemeColors } from '@nembra/design-system';
import type { ReactNode } from 'react';
import Svg, { Circle, Path, type SvgProps } from 'react-native-svg';

/** The mascot: the five bars of the logo, with eyes. */
function Tuzo({ children, ...props }: SvgProps & { children: ReactNode }) {
  const colors = useThemeColors();
  const body = { stroke: colors['primary-default'], strokeWidth: 6, strokeLinecap: 'round' } as const;
  return (
    <Svg {...props} viewBox="0 0 60 55" fill="none" aria-hidden>
      <Path d="M10 20v8M19 20v18M28 20v28M37 20v18M46 20v8" {...body} />
      <Circle cx={21} cy={25} r={4.5} fill={colors['background-default']} />
      <Circle cx={35} cy={25} r={4.5} fill={colors['background-default']} />
      <Circle cx={22.5} cy={25} r={2.2} fill={colors['text-default']} />
      <Circle cx={36.5} cy={25} r={2.2} fill={colors['text-default']} />
      {children}
    </Svg>
  );
}

export function TuzoGreeting(props: SvgProps) {
  const wave = useThemeColors()['primary-default'];
  return (
    <Tuzo {...props}>
      <Path d="M49 12l3-5M54 16l5-3M47 8V3" stroke={wave} strokeWidth={2} strokeLinecap="round" />
    </Tuzo>
  );
}

export function TuzoChat(props: SvgProps) {
  const colors = useThemeColors();
  return (
    <Tuzo {...props}>
      <Path
        d="M42 1h13a4 4 0 0 1 4 4v5a4 4 0 0 1-4 4h-7l-5 4v-4h-1a4 4 0 0 1-4-4V5a4 4 0 0 1 4-4z"
        fill={colors['primary-muted']}
      />
      <Path
        d="M44 7.5h.01M48.5 7.5h.01M53 7.5h.01"
        stroke={colors['primary-default']}
        strokeWidth={2.5}
        strokeLinecap="round"
      />
    </Tuzo>
  );
}
