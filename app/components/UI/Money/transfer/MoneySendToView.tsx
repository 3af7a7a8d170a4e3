import { Button, HelpText, Screen, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { type Hex, isSameAddress } from '@nembra/primitives';
import { TransactionStatus } from '@nembra/transaction-controller';
import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { useMoneyAccountInfo, useMoneyAccountWithdrawal } from '~/components/UI/MoneyAccount';
import { LOWER_CASED_BURN_ADDRESSES } from '~/constants/burnAddresses';
import { MONEY_ACCOUNT_CHAIN_ID } from '~/constants/money';
import { ensureNetworkExists } from '~/core/Networks';
import { strings } from '~/locales/i18n';
import {
  findRecipientAlerts,
  RecipientAddressInput,
  type SendAlert,
  SendAlertModal,
  type SendRecipient,
  useResolvedRecipient,
} from '~/screens/Send';
import { selectTransactionMetadataById } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { startMoneyFlow } from '../deposit/startMoneyFlow';
import { MoneySendToViewTestIds as ids } from '../testIds';

const { approved, signed, submitted, confirmed } = TransactionStatus;
const AGREED: readonly (TransactionStatus | undefined)[] = [approved, signed, submitted, confirmed];

/**
 * Asks for the recipient of a transfer from the money account. The amount screen follows, and shows the address again.
 */
export function MoneySendToView() {
  const tw = useTailwind();
  const { goBack, isFocused } = useNavigation();
  const own = useMoneyAccountInfo().primaryMoneyAccount?.address;
  const { initiateWithdrawal } = useMoneyAccountWithdrawal();
  const [typed, setTyped] = useState('');
  const [requestedChainId, setRequestedChainId] = useState<Hex>();
  const [isFinished, setFinished] = useState(false);
  const [isStarting, setStarting] = useState(false);
  const [warning, setWarning] = useState<{ recipient: SendRecipient; alerts: readonly SendAlert[] }>();
  const text = typed.trim();
  const { recipient, error, isResolving = false, retry } = useResolvedRecipient(text, MONEY_ACCOUNT_CHAIN_ID);
  const fault = recipient ? findFault(recipient.address, own) : error;
  // Do not report an address as invalid while the user is still typing it.
  const shownFault = isFinished || text.length >= 42 ? fault : undefined;

  const [transactionId, setTransactionId] = useState<string>();
  const status = useSelector((state: RootState) => selectTransactionMetadataById(state, transactionId)?.status);
  const isAgreed = AGREED.includes(status);
  // After the payment, this page would ask for the same recipient again.
  useFocusEffect(
    useCallback(() => {
      if (isAgreed) goBack();
    }, [isAgreed, goBack]),
  );

  const start = async (to: SendRecipient, isWarned = false) => {
    setWarning(undefined);
    setStarting(true);
    await startMoneyFlow(async () => {
      const alerts = isWarned ? [] : await readAlerts(to);
      // The check may have taken long, and the user may have left.
      if (!isFocused()) return;
      if (alerts.length > 0) setWarning({ recipient: to, alerts });
      else setTransactionId(await initiateWithdrawal({ recipient: to.address }));
    }, '[Money Account] Failed to initiate a withdrawal to an address');
    setStarting(false);
  };
  const goOn = async () => {
    setFinished(true);
    retry?.();
    if (recipient && !fault) await start({ ...recipient, requestedChainId });
  };

  return (
    <Screen
      onBack={goBack}
      testID={ids.CONTAINER}
      footer={
        <Button
          size="lg"
          isFullWidth
          isDisabled={!text}
          isLoading={isStarting || isResolving}
          onPress={goOn}
          testID={ids.CONTINUE_BUTTON}
        >
          {strings('money.send_to.button')}
        </Button>
      }
    >
      <PageTitle title={strings('money.send_to.title')} description={strings('money.send_to.description')} />
      <View style={tw('gap-2')}>
        <RecipientAddressInput
          value={typed}
          isError={shownFault !== undefined}
          isReadOnly={isStarting}
          label={strings('money.send_to.address')}
          onChange={(next, _method, chainId) => {
            setTyped(next);
            setRequestedChainId(chainId);
            setFinished(false);
          }}
          onSubmit={goOn}
        />
        {shownFault ? (
          <HelpText severity="danger" testID={ids.ERROR}>
            {shownFault}
          </HelpText>
        ) : null}
        {recipient?.name && !fault ? (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} selectable testID={ids.RESOLVED_ADDRESS}>
            {recipient.address}
          </Text>
        ) : null}
      </View>
      {warning ? (
        <SendAlertModal
          alerts={warning.alerts}
          address={warning.recipient.address}
          onAcknowledge={() => void start(warning.recipient, true)}
          onClose={() => setWarning(undefined)}
        />
      ) : null}
    </Screen>
  );
}

/** Tokens sent to a contract by mistake, such as kUSD's own, are lost. */
async function readAlerts(recipient: SendRecipient): Promise<readonly SendAlert[]> {
  await ensureNetworkExists(`eip155:${Number(MONEY_ACCOUNT_CHAIN_ID)}`);
  return findRecipientAlerts(recipient, MONEY_ACCOUNT_CHAIN_ID);
}

function findFault(address: Hex, own: string | undefined): string | undefined {
  if (LOWER_CASED_BURN_ADDRESSES.includes(address.toLowerCase())) return strings('money.send_to.burn');
  return own && isSameAddress(address, own) ? strings('money.send_to.own') : undefined;
}
