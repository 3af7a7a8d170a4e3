import type { AccountTreeControllerActions } from '@nembra/account-tree-controller';
import type { AccountsControllerActions, AccountsControllerEvents } from '@nembra/accounts-controller';
import type { AssetsControllerActions, AssetsControllerEvents } from '@nembra/assets-controller';
import type { Messenger } from '@nembra/controller-host';
import type { KeyringControllerEvents } from '@nembra/keyring-controller';
import type { NetworkControllerActions, NetworkControllerEvents } from '@nembra/network-controller';

/** The actions and events that shells can use. Each shell's allow-list names its own part. */
export type ShellMessenger<Name extends string> = Messenger<
  Name,
  AccountsControllerActions | AccountTreeControllerActions | AssetsControllerActions | NetworkControllerActions,
  AccountsControllerEvents | AssetsControllerEvents | KeyringControllerEvents | NetworkControllerEvents
>;
