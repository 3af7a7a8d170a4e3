import {
  Button,
  ButtonIcon,
  Screen,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { formatTokenQuantity, type Hex, isSameAddress } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { formatUnits } from 'viem/utils';
import { AccountAvatar } from '~/component-library/components/Avatars/AccountAvatar';
import { MultiSelectListItem } from '~/component-library/components/List/MultiSelectListItem';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { useMask } from '~/hooks/useMask';
import { locale, strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { selectInternalAccounts } from '~/selectors/accountsController';
import { selectAccountGroupWithInternalAccounts, selectFullAccountGroupNames } from '~/selectors/accountTreeController';
import {
  selectEvmChainId,
  selectEvmNetworkConfigurationsByChainId,
  selectEvmTicker,
} from '~/selectors/networkController';
import { renderShortAddress } from '~/util/address';
import { findBlockExplorerUrlForChain, hostnameOf } from '~/util/networks';
import { ForgetDeviceDialog } from './ForgetDeviceDialog';
import { AccountSelectorSelectorsIDs as ids } from './qr/testIds';
import { useAccountsBalance } from './useAccountsBalance';

export type DeviceAccount = { index: number; address: string };

type AccountSelectorProps = {
  /** Keyring type of the device's accounts. */
  keyringType: string;
  /** One page of the device's addresses. */
  accounts: readonly DeviceAccount[];
  /** The latest error. */
  error?: string;
  isBusy: boolean;
  onPrevious?(): void;
  onNext?(): void;
  /** The chosen accounts, in the order in which the user chose them. */
  onUnlock(chosen: readonly DeviceAccount[]): void;
  onForget(): void;
  onClose(): void;
  /** Shown above the accounts. */
  children?: ReactNode;
};

/** Lets the user choose which accounts of a device to add to the wallet. */
export function AccountSelector({
  keyringType,
  accounts,
  error,
  isBusy,
  onPrevious,
  onNext,
  onUnlock,
  onForget,
  onClose,
  children,
}: AccountSelectorProps) {
  const tw = useTailwind();
  const [chosen, setChosen] = useState<readonly DeviceAccount[]>([]);
  const [isForgetting, setIsForgetting] = useState(false);
  const held = useSelector(selectInternalAccounts);
  const groups = useSelector(selectAccountGroupWithInternalAccounts);
  const groupNames = useSelector(selectFullAccountGroupNames);
  const balances = useAccountsBalance(accounts);
  // All devices of one kind share a keyring, so forgetting one removes the accounts of all.
  const leavingNames = groups
    .filter((group) => group.accounts.some(({ metadata }) => metadata.keyring.type === keyringType))
    .map(({ id, metadata }) => groupNames.get(id) ?? metadata.name);
  const toggle = (account: DeviceAccount) =>
    setChosen((before) => {
      const others = before.filter(({ address }) => address !== account.address);
      return others.length < before.length ? others : [...before, account];
    });
  return (
    <View style={tw('flex-1')}>
      <Screen
        onBack={onClose}
        footer={
          <>
            <Button
              variant="tertiary"
              size="lg"
              isFullWidth
              isDisabled={isBusy}
              onPress={() => (leavingNames.length > 0 ? setIsForgetting(true) : onForget())}
              testID={ids.FORGET_BUTTON}
            >
              {strings('qr_hardware.accounts.forget')}
            </Button>
            <Button
              size="lg"
              isFullWidth
              isDisabled={chosen.length === 0}
              isLoading={isBusy}
              onPress={() => onUnlock(chosen)}
              testID={ids.UNLOCK_BUTTON}
            >
              {strings('qr_hardware.accounts.add')}
            </Button>
          </>
        }
      >
        <PageTitle
          title={strings('qr_hardware.accounts.title')}
          description={strings('qr_hardware.accounts.description')}
        />
        {children}
        {error ? (
          <Text color={TextColor.ErrorDefault} accessibilityRole="alert" twClassName="mb-4">
            {error}
          </Text>
        ) : null}
        {accounts.map((account) => {
          const { index, address } = account;
          const exist = held.some((other) => isSameAddress(other.address, address));
          return (
            <AccountRow
              key={address}
              index={index}
              address={address}
              balance={balances[address]?.balance}
              exist={exist}
              checked={exist || chosen.some((other) => other.address === address)}
              onToggle={() => toggle(account)}
            />
          );
        })}
        <View style={tw('mt-2 flex-row justify-between')}>
          <TextButton isDisabled={isBusy || !onPrevious} onPress={onPrevious} testID={ids.PREVIOUS_BUTTON}>
            {strings('qr_hardware.accounts.previous')}
          </TextButton>
          <TextButton isDisabled={isBusy || !onNext} onPress={onNext} testID={ids.NEXT_BUTTON}>
            {strings('qr_hardware.accounts.next')}
          </TextButton>
        </View>
      </Screen>
      {isForgetting ? (
        <ForgetDeviceDialog
          accountNames={leavingNames}
          onForget={() => {
            setIsForgetting(false);
            onForget();
          }}
          onDismiss={() => setIsForgetting(false)}
        />
      ) : null}
    </View>
  );
}

type AccountRowProps = DeviceAccount & {
  balance: Hex | undefined;
  /** The account is already in the wallet. */
  exist: boolean;
  checked: boolean;
  onToggle(): void;
};

function AccountRow({ index, address, balance, exist, checked, onToggle }: AccountRowProps) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  const mask = useMask();
  const { navigate } = useNavigation<NavigationReference>();
  const ticker = useSelector(selectEvmTicker);
  const explorer = findBlockExplorerUrlForChain(
    useSelector(selectEvmChainId),
    useSelector(selectEvmNetworkConfigurationsByChainId),
  );
  const short = renderShortAddress(address);
  const name = strings('qr_hardware.accounts.number', { number: index + 1 });
  const amount = balance && `${mask(formatTokenQuantity(formatUnits(BigInt(balance), 18), locale))} ${ticker}`;
  return (
    <View style={tw('flex-row items-center gap-4')}>
      <View style={tw('flex-1')}>
        <MultiSelectListItem isSelected={checked} isDisabled={exist} onPress={onToggle}>
          <AccountAvatar accountAddress={address} size="40" />
          <View style={tw('flex-1', !isEnlarged && 'flex-row items-center gap-4')}>
            <View style={tw(!isEnlarged && 'flex-1')}>
              <Text>{name}</Text>
              <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
                {short}
              </Text>
            </View>
            <View style={tw(!isEnlarged && 'items-end')}>
              <Text>{amount ?? ''}</Text>
              {exist ? (
                <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
                  {strings('qr_hardware.accounts.added')}
                </Text>
              ) : null}
            </View>
          </View>
        </MultiSelectListItem>
      </View>
      {explorer ? (
        <ButtonIcon
          iconName="Export"
          accessibilityLabel={strings('qr_hardware.accounts.explorer', { address: short })}
          onPress={() =>
            navigate(
              ...createWebviewNavDetails({
                url: `${explorer.replace(/\/+$/, '')}/address/${address}`,
                title: hostnameOf(explorer),
              }),
            )
          }
        />
      ) : null}
    </View>
  );
}
