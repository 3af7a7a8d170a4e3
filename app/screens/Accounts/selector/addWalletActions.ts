import type { IconName } from '@nembra/design-system';
import type { TextKey } from '~/locales/i18n';
import type { RouteName } from '~/navigation/routes';

export type AddWalletAction = { testID: string; label: TextKey; iconName: IconName; route: RouteName };

/** One line for each way to bring more keys into the wallet. Without any, nothing offers to add a wallet. */
export const ADD_WALLET_ACTIONS: readonly AddWalletAction[] = [];
