import { Graduations, type Tick, useThemeColors } from '@nembra/design-system';
import { memo, useMemo } from 'react';
import { toSeenColor } from '../chart/teamColors';

const TICKS = 50;
const LENGTHS = { field: 24, other: 13 };

/** Colours for up to three choices without a colour of their own. None of them suggests good or bad. */
export function useChoiceColors(): readonly string[] {
  const {
    'primary-default': first = '',
    'icon-default': second = '',
    'icon-alternative': third = '',
  } = useThemeColors();
  return useMemo(() => [first, second, third], [first, second, third]);
}

/** Shows the chances of several choices: each tick is two percent. The rest belongs to all other choices. */
export const ChoiceRuler = memo(function ChoiceRuler({
  choices,
}: {
  choices: readonly { chance: number; color: string | undefined }[];
}) {
  const { 'background-default': background, 'tick-default': rest = '' } = useThemeColors();
  const ticks = useMemo<Tick[]>(() => {
    const colors = choices.flatMap(({ chance, color = rest }) =>
      Array.from({ length: Math.round(Math.max(0, Math.min(1, chance)) * TICKS) }, () =>
        toSeenColor(color, background),
      ),
    );
    return Array.from({ length: TICKS + 1 }, (_, index) => ({
      color: colors[index] ?? rest,
      length: index % (TICKS / 2) === 0 ? LENGTHS.field : LENGTHS.other,
    }));
  }, [choices, rest, background]);
  return <Graduations ticks={ticks} height={LENGTHS.field} />;
});
