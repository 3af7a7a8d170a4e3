import { SecurityDataType } from '@nembra/bridge-controller';
import { BannerAlert, BannerBase, Icon, IconColor, IconSize } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { useIsHardwareWalletForBridge } from '~/hooks/useIsHardwareWalletForBridge';
import { strings } from '~/locales/i18n';
import { selectSelectedInternalAccountFormattedAddress } from '~/selectors/accountsController';
import { selectDestToken, selectIsSolanaSourced } from '~/selectors/bridge';
import { isHardwareAccount } from '~/util/address';
import { describeUnverifiedToken } from '~/util/assets';
import { isNegativeSecurityType } from '~/util/swaps';
import { isVornDistribution } from '~/util/vorn';
import { useIsTokenUnlisted } from '../confirm/destTokenListing';
import { selectDestTokenSecurity } from '../confirm/destTokenSecurity';
import { useDestTokenVerdict } from '../confirm/useDestTokenVerdict';
import { useBridgeQuoteDataContext } from '../quote/BridgeQuoteDataProvider';
import { SwapsBannersSelectorsIDs as IDs } from '../testIds';
import { ERROR_BANNER_TW_CLASSNAME } from './looks';

export function BlockaidErrorBanner() {
  const { blockaidError } = useBridgeQuoteDataContext();
  if (isVornDistribution() || !blockaidError) return null;
  return (
    <BannerAlert
      severity="danger"
      title={strings('bridge.blockaid_error_title')}
      description={blockaidError}
      testID={IDs.BLOCKAID_ERROR}
    />
  );
}

export function HardwareWalletSolanaSignUnsupportedBanner() {
  const address = useSelector(selectSelectedInternalAccountFormattedAddress);
  const isSolanaSourced = useSelector(selectIsSolanaSourced);
  if (!isSolanaSourced || !address || !isHardwareAccount(address)) return null;
  return (
    <BannerAlert
      severity="danger"
      description={strings('bridge.hardware_wallet_not_supported_solana')}
      testID={IDs.HARDWARE_WALLET_UNSUPPORTED}
    />
  );
}

/** Says that hardware wallets cannot sign this kind of order. */
export function HardwareWalletUnsupportedBanner() {
  if (!useIsHardwareWalletForBridge()) return null;
  return (
    <BannerBase
      twClassName={ERROR_BANNER_TW_CLASSNAME}
      startAccessory={<Icon name="Error" size={IconSize.Lg} color={IconColor.ErrorDefault} />}
      description={strings('bridge.hardware_wallet_not_supported')}
      descriptionProps={{ testID: IDs.HARDWARE_WALLET_ORDER_TYPE_UNSUPPORTED }}
    />
  );
}

/** A short warning; the sheet before the trade has the details. */
export function TokenWarningBanner() {
  const { type } = useSelector(selectDestTokenSecurity);
  const destToken = useSelector(selectDestToken);
  const { symbol = '', address = '' } = destToken ?? {};
  const { isUnknown } = useDestTokenVerdict();
  const isUnlisted = useIsTokenUnlisted(destToken);
  if (isUnknown && !isNegativeSecurityType(type)) {
    return (
      <BannerAlert
        severity="warning"
        description={strings('bridge.token_unchecked', { symbol })}
        testID={IDs.TOKEN_WARNING}
      />
    );
  }
  if (!isNegativeSecurityType(type)) {
    return isUnlisted ? (
      <BannerAlert
        severity="warning"
        title={strings('token.unverified')}
        description={describeUnverifiedToken(address)}
        testID={IDs.TOKEN_WARNING}
      />
    ) : null;
  }
  const isMalicious = type === SecurityDataType.Malicious;
  return (
    <BannerAlert
      severity={isMalicious ? 'danger' : 'warning'}
      description={strings(isMalicious ? 'bridge.token_malicious' : 'bridge.token_suspicious', { symbol })}
      testID={IDs.TOKEN_WARNING}
    />
  );
}
