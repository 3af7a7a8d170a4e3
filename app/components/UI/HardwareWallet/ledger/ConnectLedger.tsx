import { FilterButton, Screen, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { KeyringTypes } from '@nembra/keyring-controller';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { LEDGER_PATHS } from '~/core/HardwareWallets';
import { strings } from '~/locales/i18n';
import { AccountSelector } from '../AccountSelector';
import { ConnectSteps } from '../ConnectSteps';
import { ConnectLedgerSelectorsIDs as ids } from './testIds';
import { useLedgerDevice } from './useLedgerDevice';

const STEPS = ['ledger.step_unlock', 'ledger.step_app', 'ledger.step_near'] as const;

/** Connects a Ledger and adds its accounts to the wallet. */
export function ConnectLedger() {
  const { goBack } = useNavigation();
  const device = useLedgerDevice();
  if (!device.accounts) {
    return <Instructions error={device.error} isBusy={device.isBusy} onContinue={device.connect} onClose={goBack} />;
  }
  return (
    <AccountSelector
      // The key resets the selection: on another path, the same number is another account.
      key={device.path}
      keyringType={KeyringTypes.ledger}
      accounts={device.accounts}
      error={device.error}
      isBusy={device.isBusy}
      onPrevious={device.accounts[0]?.index ? device.showPrevious : undefined}
      onNext={device.showNext}
      onUnlock={device.unlock}
      onForget={device.forget}
      onClose={goBack}
    >
      <PathSelector path={device.path} isBusy={device.isBusy} onChoose={device.choosePath} />
    </AccountSelector>
  );
}

type PathSelectorProps = { path: string | undefined; isBusy: boolean; onChoose(path: string): void };

function PathSelector({ path: chosen, isBusy, onChoose }: PathSelectorProps) {
  const tw = useTailwind();
  return (
    <View style={tw('mb-4 gap-2')}>
      <View style={tw('flex-row flex-wrap gap-2')}>
        {LEDGER_PATHS.map(({ path, label }) => (
          <FilterButton
            key={path}
            size="sm"
            isSelected={path === chosen}
            isDisabled={isBusy}
            onPress={() => path !== chosen && onChoose(path)}
          >
            {label}
          </FilterButton>
        ))}
      </View>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {strings('ledger.path_description')}
      </Text>
    </View>
  );
}

type InstructionsProps = { error: string | undefined; isBusy: boolean; onContinue(): void; onClose(): void };

function Instructions({ error, isBusy, onContinue, onClose }: InstructionsProps) {
  return (
    <Screen
      onBack={onClose}
      testID={ids.CONTAINER}
      footer={
        <NoticeAction
          label={strings('ledger.find')}
          isLoading={isBusy}
          onPress={onContinue}
          testID={ids.CONTINUE_BUTTON}
        />
      }
    >
      <PageTitle title={strings('ledger.connect_title')} description={strings('ledger.connect_description')} />
      <ConnectSteps steps={STEPS} error={error} />
    </Screen>
  );
}
