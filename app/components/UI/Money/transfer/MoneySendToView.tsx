import { Button, HelpText, Screen, useTailwind } from '@nembra/design-system';
import { type Hex, isEthAddress, isSameAddress, toChecksumAddress } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { useMoneyAccountInfo, useMoneyAccountWithdrawal } from '~/components/UI/MoneyAccount';
import { LOWER_CASED_BURN_ADDRESSES } from '~/constants/burnAddresses';
import { MONEY_ACCOUNT_CHAIN_ID } from '~/constants/money';
import { ensureNetworkExists } from '~/core/Networks';
import { strings } from '~/locales/i18n';
import {
  describeInvalidRecipient,
  findRecipientAlerts,
  RecipientAddressInput,
  type SendAlert,
  SendAlertModal,
} from '~/screens/Send';
import { startMoneyFlow } from '../deposit/startMoneyFlow';
import { MoneySendToViewTestIds as ids } from '../testIds';

/** Asks to whom money of the account is sent. The amount screen follows, and shows the address once more. */
export function MoneySendToView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const own = useMoneyAccountInfo().primaryMoneyAccount?.address;
  const { initiateWithdrawal } = useMoneyAccountWithdrawal();
  const [typed, setTyped] = useState('');
  const [isFinished, setFinished] = useState(false);
  const [isStarting, setStarting] = useState(false);
  const [warning, setWarning] = useState<{ recipient: Hex; alerts: readonly SendAlert[] }>();
  const text = typed.trim();
  const fault = text ? findFault(text, own) : undefined;
  // An address that is still being typed is not wrong yet.
  const shownFault = isFinished || text.length >= 42 ? fault : undefined;

  const start = async (recipient: Hex, isWarned = false) => {
    setWarning(undefined);
    setStarting(true);
    await startMoneyFlow(async () => {
      const alerts = isWarned ? [] : await readAlerts(recipient);
      if (alerts.length > 0) setWarning({ recipient, alerts });
      else await initiateWithdrawal({ recipient });
    }, '[Money Account] Failed to initiate a withdrawal to an address');
    setStarting(false);
  };
  const goOn = async () => {
    setFinished(true);
    if (text && !fault) await start(toChecksumAddress(text));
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
          isLoading={isStarting}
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
          label={strings('money.send_to.address')}
          onChange={(next) => {
            setTyped(next);
            setFinished(false);
          }}
          onSubmit={goOn}
        />
        {shownFault ? (
          <HelpText severity="danger" testID={ids.ERROR}>
            {shownFault}
          </HelpText>
        ) : null}
      </View>
      {warning ? (
        <SendAlertModal
          alerts={warning.alerts}
          address={warning.recipient}
          onAcknowledge={() => void start(warning.recipient, true)}
          onClose={() => setWarning(undefined)}
        />
      ) : null}
    </Screen>
  );
}

/** What comes to a contract by mistake, such as that of kUSD itself, never comes back. */
async function readAlerts(address: Hex): Promise<readonly SendAlert[]> {
  await ensureNetworkExists(`eip155:${Number(MONEY_ACCOUNT_CHAIN_ID)}`);
  return findRecipientAlerts({ address }, MONEY_ACCOUNT_CHAIN_ID);
}

function findFault(text: string, own: string | undefined): string | undefined {
  if (!isEthAddress(text)) return describeInvalidRecipient(text);
  if (LOWER_CASED_BURN_ADDRESSES.includes(text.toLowerCase())) return strings('money.send_to.burn');
  return own && isSameAddress(text, own) ? strings('money.send_to.own') : undefined;
}
