import { useTailwind } from '@nembra/design-system';
import { memo } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import {
  HOMEPAGE_ACTION_BUTTONS_GRID_AB_KEY,
  HOMEPAGE_ACTION_BUTTONS_GRID_EXPOSURE_OPTIONS,
  HOMEPAGE_ACTION_BUTTONS_GRID_VARIANTS,
} from '~/core/ABTests';
import { useABTest } from '~/hooks/useABTest';
import type { RootState } from '~/store/types';
import { HomepageActionButtonsGridTestIds } from '../testIds';
import { getOrderedButtonRows, HOMEPAGE_ACTION_BUTTON_IDS, type HomepageActionButtonId } from './buttons';
import { type HomepageAction, HomepageActionButton } from './HomepageActionButton';

const BUTTONS_PER_ROW = 4;

export type HomepageActions = Partial<Record<HomepageActionButtonId, HomepageAction>>;

/** Grid of buttons for the most common actions. A button without an action is left out. */
export const HomepageActionButtonsGrid = memo(function HomepageActionButtonsGrid({
  actions,
}: {
  actions: HomepageActions;
}) {
  const tw = useTailwind();
  const { variant } = useABTest(
    HOMEPAGE_ACTION_BUTTONS_GRID_AB_KEY,
    HOMEPAGE_ACTION_BUTTONS_GRID_VARIANTS,
    HOMEPAGE_ACTION_BUTTONS_GRID_EXPOSURE_OPTIONS,
  );
  // The selector returns a string, so that the grid renders again only for another set of buttons.
  const offered = useSelector((state: RootState) =>
    HOMEPAGE_ACTION_BUTTON_IDS.filter((id) => actions[id] && (actions[id].isOffered?.(state) ?? true)).join(),
  ).split(',');
  const ordered = getOrderedButtonRows(variant.rowOrder).map((row) => row.filter((id) => offered.includes(id)));
  const shown = ordered.flat();
  const rows = shown.length > BUTTONS_PER_ROW ? ordered.filter((row) => row.length > 0) : [shown];

  return (
    <View testID={HomepageActionButtonsGridTestIds.CONTAINER} style={tw('rounded-2xl bg-alternative p-1.5')}>
      {rows.map((row) => (
        <View key={row[0]} style={tw('flex-row')}>
          {row.map((id) => {
            const action = actions[id];
            return action && <HomepageActionButton key={id} id={id} action={action} index={shown.indexOf(id)} />;
          })}
        </View>
      ))}
    </View>
  );
});
