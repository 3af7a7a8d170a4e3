import { type BottomSheetRef, ListItem } from '@nembra/design-system';
import { PERPS_EVENT_PROPERTY, PerpsMode } from '@nembra/perps-controller';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { playSelection } from '~/util/haptics';
import { goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';
import { usePerpsMode } from '../pro/usePerpsMode';
import { PerpsModeSelectionSelectorsIDs as ids } from '../testIds';
import {
  markPerpsModeSelectionCompleted,
  PERPS_MODE_SELECTION_DISMISSED,
  PERPS_MODE_SELECTION_SCREEN_TYPE,
  type PerpsModeSelectionParams,
} from './modeSelection';

const { ENTRY_POINT, INTERACTION_TYPE, SCREEN_TYPE, SOURCE } = PERPS_EVENT_PROPERTY;

/** Lets the user choose between the simple and the pro view of a market. */
export function PerpsModeSelectionView() {
  const navigation = useNavigation();
  const { entry, source } = useParams<PerpsModeSelectionParams>();
  const { track } = usePerpsAnalyticsTracker();
  const { mode, setMode } = usePerpsMode();
  const sheet = useRef<BottomSheetRef>(null);
  const hasChosen = useRef(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each visit is tracked once.
  useEffect(() => {
    track(KestlyticsEvents.PERPS_SCREEN_VIEWED, {
      [SCREEN_TYPE]: PERPS_MODE_SELECTION_SCREEN_TYPE,
      [ENTRY_POINT]: entry,
      [SOURCE]: source,
    });
  }, []);

  const choose = (next: PerpsMode) => {
    hasChosen.current = true;
    void playSelection();
    setMode(next);
    void markPerpsModeSelectionCompleted();
    sheet.current?.onCloseBottomSheet();
  };
  const leave = () => {
    if (!hasChosen.current) {
      track(KestlyticsEvents.PERPS_UI_INTERACTION, {
        [INTERACTION_TYPE]: PERPS_MODE_SELECTION_DISMISSED,
        [SOURCE]: source,
      });
    }
    goBackIfFocused(navigation);
  };

  return (
    <TitledSheet ref={sheet} title={strings('perps.mode_selection.title')} goBack={leave} testID={ids.SHEET}>
      {[PerpsMode.Lite, PerpsMode.Pro].map((one) => (
        <ListItem
          key={one}
          title={strings(`perps.pro.${one}`)}
          description={strings(`perps.mode_selection.${one}`)}
          descriptionProps={{ numberOfLines: undefined }}
          isSelected={one === mode}
          onPress={() => choose(one)}
          testID={`${ids.OPTION}${one}`}
        />
      ))}
    </TitledSheet>
  );
}
