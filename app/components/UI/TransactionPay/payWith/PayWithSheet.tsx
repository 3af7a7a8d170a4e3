import {
  BottomSheet,
  BottomSheetHeader,
  type BottomSheetRef,
  Text,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { ScrollView } from 'react-native';
import { strings } from '~/locales/i18n';
import { GasFeeModalTransactionProvider, useTransactionMetadataRequest } from '~/screens/Confirmations';
import { useParams } from '~/util/navigation/navUtils';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';
import { useTransactionPayWithdraw } from '../state/payState';
import { PayWithSheetTestIds } from '../testIds';
import { usePayTokens } from '../tokens/usePayTokens';
import { useMayExchange } from '../tokens/useTransactionPayAvailableTokens';
import { PayTokenList } from './PayTokenList';
import { PayWithSection } from './PayWithSection';
import { PayWithSheetContext } from './PayWithSheetContext';
import { usePayTokenRows } from './usePayTokenRows';
import { usePayTokenSelection } from './usePayTokenSelection';
import { usePayWithSections } from './usePayWithSections';

/**
 * Selects what pays for the current transaction, or the token in which a withdrawal is received. A screen with its own
 * confirm button passes its transaction's id.
 */
export function PayWithSheet() {
  const { transactionId } = useParams<{ transactionId?: string }>();
  return (
    <GasFeeModalTransactionProvider transactionId={transactionId}>
      <PaymentChoice />
    </GasFeeModalTransactionProvider>
  );
}

function PaymentChoice() {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  const closeScreen = useCloseScreen();
  const { popCount } = useParams<{ popCount?: number }>();
  const { isWithdraw } = useTransactionPayWithdraw();
  const { handlePayTokenSelection } = usePayTokenSelection({ sheet, popCount });
  const [showsTokens, setShowsTokens] = useState(false);
  const hasTransaction = useTransactionMetadataRequest() !== undefined;
  const title = strings(isWithdraw ? 'pay.receive_as' : 'pay.pay_with');

  // If the request ends while the sheet is open, close it, so that the choice does not apply to the next request.
  useEffect(() => {
    if (!hasTransaction) sheet.current?.onCloseBottomSheet();
  }, [hasTransaction]);

  const close = (then?: () => void) =>
    sheet.current?.onCloseBottomSheet(() => {
      closeScreen();
      then?.();
    });
  return (
    <BottomSheet
      ref={sheet}
      onClose={(hasCallback) => {
        if (!hasCallback) closeScreen();
      }}
      accessibilityLabel={title}
      testID={PayWithSheetTestIds.CONTAINER}
    >
      <BottomSheetHeader onBack={showsTokens ? () => setShowsTokens(false) : undefined} onClose={() => close()}>
        {title}
      </BottomSheetHeader>
      <PayWithSheetContext value={{ handlePayTokenSelection, close, showTokens: () => setShowsTokens(true) }}>
        <ScrollView contentContainerStyle={tw('px-6 pb-4')} keyboardShouldPersistTaps="handled">
          {showsTokens ? <AllTokens /> : <Sections />}
        </ScrollView>
      </PayWithSheetContext>
    </BottomSheet>
  );
}

function Sections(): ReactNode {
  const { sections } = usePayWithSections();
  const reason = useMayExchange() ? 'pay.no_tokens_held' : 'pay.no_exchange_on_device';
  if (sections.length === 0) return <Text color={TextColor.TextAlternative}>{strings(reason)}</Text>;
  return sections.map((section) => <PayWithSection key={section.id} config={section} />);
}

function AllTokens() {
  const tokens = usePayTokens();
  const toRow = usePayTokenRows();
  const { sections } = usePayWithSections();
  // The transaction keeps its token while something else is selected to pay, so it must not be marked.
  const isOtherChosen = sections.some(({ id, rows }) => id !== 'crypto' && rows.some(({ isSelected }) => isSelected));
  return (
    <PayTokenList
      tokens={tokens}
      toRow={(token) => {
        const row = toRow(token);
        return { ...row, isSelected: row.isSelected && !isOtherChosen };
      }}
    />
  );
}
