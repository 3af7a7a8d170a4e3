import { isHex } from '@nembra/primitives';
import { strings } from '~/locales/i18n';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import { selectChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { showAlert } from '~/util/alert';
import type { TokenI } from '~/util/assets';
import { AppLogger } from '~/util/logger';
import { removeEvmToken, removeNonEvmToken } from './removeToken';

export function askToHideToken(token: TokenI, state: RootState): void {
  const { address, chainId = '', symbol } = token;
  const hide = () =>
    isHex(chainId)
      ? removeEvmToken({ tokenToRemove: token, currentChainId: selectChainId(state) })
      : removeNonEvmToken({
          tokenAddress: address,
          tokenChainId: chainId,
          selectInternalAccountByScope: selectSelectedInternalAccountByScope(state),
        }).catch((error) => AppLogger.error(error, 'Wallet: Failed to hide token!'));

  showAlert({
    title: strings('wallet.hide_token.title', { symbol }),
    message: strings('wallet.hide_token.description'),
    buttons: [
      { text: strings('wallet.hide_token.cancel'), style: 'cancel' },
      { text: strings('wallet.hide_token.confirm'), onPress: hide },
    ],
  });
}
