/*
 * Shows the bottom sheet for the term named in the route's params. The key selects a title and an
 * optional text from one table and an optional component from another, and whichever exist are
 * shown below each other. The component receives no data but a test ID, so it must read the params
 * itself.
 */
import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings, type TextKey } from '~/locales/i18n';
import { goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import { PerpsTooltipSelectorsIDs as ids } from '../testIds';
import type { ShownFeeRates } from './FeesTooltipContent';
import { tooltipContentRegistry } from './tooltipContentRegistry';
import { type PerpsTooltipKey, TOOLTIP_TEXTS } from './tooltipTexts';

export type PerpsTooltipParams = { contentKey: PerpsTooltipKey; fees?: ShownFeeRates };

/** A sheet that explains one term. */
export function PerpsTooltipView() {
  const navigation = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  const { contentKey } = useParams<PerpsTooltipParams>();
  // The annotation widens the entry's type: one entry has no `text`, so destructuring it from the
  // exact union of entries would not compile.
  const { title, text }: { title: TextKey; text?: TextKey } = TOOLTIP_TEXTS[contentKey];
  const Content = tooltipContentRegistry[contentKey];
  return (
    <TitledSheet
      ref={sheet}
      title={strings(title)}
      goBack={() => goBackIfFocused(navigation)}
      testID={ids.SHEET}
      footer={
        <Button isFullWidth onPress={() => sheet.current?.onCloseBottomSheet()}>
          {strings('perps.tooltips.got_it')}
        </Button>
      }
    >
      {text ? <Text color={TextColor.TextAlternative}>{strings(text)}</Text> : null}
      {Content ? <Content testID={ids.CONTENT} /> : null}
    </TitledSheet>
  );
}
