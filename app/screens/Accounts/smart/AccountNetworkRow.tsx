import { AvatarNetwork, ListItem, Switch, toast } from '@nembra/design-system';
import type { Hex, NetworkConfiguration } from '@nembra/primitives';
import type { AtomicBatchSupport } from '@nembra/transaction-controller';
import { useState } from 'react';
import { View } from 'react-native';
import { useEIP7702Accounts } from '~/hooks/useEIP7702Accounts';
import { strings, type TextKey } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';
import { getNetworkImageSource } from '~/util/networks';
import { SmartAccountIds, SwitchAccountModalSelectorIDs } from '../testIds';
import { useBatchAuthorizationRequests } from './useBatchAuthorizationRequests';

export type AccountNetworkRowProps = {
  address: Hex;
  network: NetworkConfiguration;
  /** Undefined if the network did not answer. */
  support: AtomicBatchSupport | undefined;
};

/**
 * A network with the switch of its smart account. The switch follows the chain: it moves once the change is confirmed.
 */
export function AccountNetworkRow({ address, network, support }: AccountNetworkRowProps) {
  const { name, chainId } = network;
  const { upgradeAccount, downgradeAccount } = useEIP7702Accounts(network);
  const { hasPendingRequests } = useBatchAuthorizationRequests(address, chainId);
  const [isAsking, setIsAsking] = useState(false);
  const isOn = Boolean(support?.delegationAddress);
  const contract = support?.upgradeContractAddress;

  async function change(): Promise<void> {
    setIsAsking(true);
    try {
      if (isOn) await downgradeAccount(address);
      else if (contract) await upgradeAccount(address, contract);
    } catch (error) {
      AppLogger.error(error, 'The kind of an account could not be changed');
      toast({ title: strings('multichain_accounts.smart_account.failed'), severity: 'danger' });
    } finally {
      setIsAsking(false);
    }
  }

  const findRemark = (): TextKey | undefined => {
    if (hasPendingRequests) return 'multichain_accounts.smart_account.pending';
    if (!support) return 'multichain_accounts.smart_account.no_answer';
    return isOn && !support.isSupported ? 'multichain_accounts.smart_account.foreign_contract' : undefined;
  };
  const remark = findRemark();

  return (
    <ListItem
      testID={`${SmartAccountIds.SMART_ACCOUNT_CONTAINER}-${chainId}`}
      variant={remark ? 'two-lines' : 'one-line'}
      avatar={<AvatarNetwork name={name} src={getNetworkImageSource({ chainId })} />}
      title={name}
      description={remark && strings(remark)}
      endAccessory={
        support ? (
          <View testID={`${SwitchAccountModalSelectorIDs.SWITCH_ACCOUNT_BUTTON}-${name}`}>
            <Switch
              testID={SmartAccountIds.SMART_ACCOUNT_SWITCH}
              accessibilityLabel={name}
              isOn={isOn}
              isDisabled={isAsking || hasPendingRequests || !(isOn || contract)}
              onValueChange={change}
            />
          </View>
        ) : undefined
      }
    />
  );
}
