import type { BridgeQuote } from '@nembra/bridge-controller';
import {
  type BottomSheetRef,
  Button,
  ButtonRow,
  KeyValueRow,
  SectionDivider,
  useTailwind,
} from '@nembra/design-system';
import { StackActions, useNavigation } from '@react-navigation/native';
import { type ReactNode, useRef, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { useIsTradeUnderWay } from '~/hooks/useIsTradeUnderWay';
import { strings } from '~/locales/i18n';
import { selectBridgeQuotes, selectDestToken, selectSourceAmount, selectSourceToken } from '~/selectors/bridge';
import type { RootState } from '~/store/types';
import { formatAmountWithLocaleSeparators } from '~/util/amounts';
import { goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import { formatMinimumReceived, type TradeStop } from '~/util/swaps';
import { STOP_SHEETS, type TradeStopParams, useTradeStop } from '../confirm/tradeStops';
import { useConfirmTrade } from '../confirm/useConfirmTrade';
import { useIsResting } from '../confirm/useIsResting';
import { selectAreQuotesCurrent } from '../quote/tradeRequest';
import { BridgeWarningSheetSelectorsIDs as IDs } from '../testIds';

type WarningSheetProps = {
  title: string;
  /** The warning that the user accepts by continuing. Without it, the sheet only informs. */
  answers?: TradeStop;
  isDanger?: boolean;
  testID: string;
  children: ReactNode;
};

/** The quote that would be sent now, which may be newer than the one for which the sheet was opened. */
export const selectShownQuote = (state: RootState): BridgeQuote | undefined =>
  (selectAreQuotesCurrent(state) && selectBridgeQuotes(state).activeQuote) || undefined;

/** A warning before a trade is sent. Continuing shows the next warning, or sends the quote that the sheet shows. */
export function WarningSheet({ title, answers, isDanger, testID, children }: WarningSheetProps) {
  const tw = useTailwind();
  const navigation = useNavigation();
  const asked = useParams<TradeStopParams>();
  const sheet = useRef<BottomSheetRef>(null);
  const quote = useSelector(selectShownQuote);
  const findStop = useTradeStop();
  const confirmTrade = useConfirmTrade();
  const isUnderWay = useIsTradeUnderWay();
  const isResting = useIsResting(quote, 'confirm', true);
  const [hasGoneOn, setHasGoneOn] = useState(false);
  const close = () => sheet.current?.onCloseBottomSheet();

  async function goOn(): Promise<void> {
    const next = await findStop(quote, answers);
    if (next) {
      const { screen, params } = STOP_SHEETS[next];
      navigation.dispatch(StackActions.replace(screen, { ...params, ...asked }));
      return;
    }
    setHasGoneOn(true);
    sheet.current?.onCloseBottomSheet(() => void confirmTrade({ ...asked, shownQuote: quote }));
  }

  return (
    <TitledSheet
      ref={sheet}
      title={title}
      testID={testID}
      goBack={() => goBackIfFocused(navigation)}
      footer={
        answers ? (
          <ButtonRow>
            <Button isFullWidth variant="secondary" onPress={close} testID={IDs.CANCEL_BUTTON}>
              {strings('bridge.cancel')}
            </Button>
            <Button
              isFullWidth
              isDanger={isDanger}
              isDisabled={!quote || isResting || hasGoneOn || isUnderWay}
              onPress={() => void goOn()}
              testID={IDs.CONTINUE_BUTTON}
            >
              {strings('bridge.trade_anyway')}
            </Button>
          </ButtonRow>
        ) : (
          <Button isFullWidth onPress={close}>
            {strings('bridge.got_it')}
          </Button>
        )
      }
    >
      <View style={tw('gap-4')}>
        {children}
        {answers ? <TradeSummary quote={quote} /> : null}
      </View>
    </TitledSheet>
  );
}

function TradeSummary({ quote }: { quote: BridgeQuote | undefined }) {
  const sourceToken = useSelector(selectSourceToken);
  const destToken = useSelector(selectDestToken);
  const sourceAmount = useSelector(selectSourceAmount) ?? '0';
  const minimum = quote?.minToTokenAmount?.amount;
  return (
    <View>
      <SectionDivider />
      <KeyValueRow
        keyLabel={strings('bridge.you_pay')}
        value={`${formatAmountWithLocaleSeparators(sourceAmount)} ${sourceToken?.symbol ?? ''}`}
      />
      <KeyValueRow
        keyLabel={strings('bridge.minimum_received')}
        value={
          minimum ? `${formatMinimumReceived(minimum)} ${destToken?.symbol ?? ''}` : strings('bridge.quote_refreshing')
        }
      />
    </View>
  );
}
