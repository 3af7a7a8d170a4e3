import { toast } from '@nembra/design-system';
import { Icon, IconName, IconSize } from '~/component-library/components/Icons/Icon';
import { type ToastOptions, ToastVariants, toastRef } from '~/component-library/components/Toast';
import { BuildConstants } from '~/constants/BuildConstants';
import { ACTIONS } from '~/constants/deeplinks';
import { strings } from '~/locales/i18n';
import { ClipboardHelper } from '~/util/clipboard';
import { AppLogger } from '~/util/logger';

export const buildShareCopiedToastOptions = ({
  label,
  successColor,
}: {
  label: string;
  successColor: string;
}): ToastOptions => ({
  variant: ToastVariants.Icon,
  labelOptions: [{ label, isBold: true }],
  iconName: IconName.Confirmation,
  backgroundColor: 'transparent',
  iconColor: successColor,
  hasNoTimeout: false,
  startAccessory: <Icon name={IconName.Confirmation} color={successColor} size={IconSize.Lg} />,
});

/** A link that opens the market in the wallet. */
export const getMarketLink = (marketId: string): string =>
  `https://${BuildConstants.QX_UNIVERSAL_LINK_HOST}/${ACTIONS.PREDICT}?market=${encodeURIComponent(marketId)}`;

/** Copies the link to a market, so that the user can share it. */
export async function shareMarket(marketId: string, successColor: string): Promise<void> {
  try {
    await ClipboardHelper.setString(getMarketLink(marketId));
    toastRef.current?.showToast(
      buildShareCopiedToastOptions({ label: strings('predict.market_details.link_copied'), successColor }),
    );
  } catch (error) {
    AppLogger.error(error, 'The link to a market could not be copied');
    toast({ title: strings('predict.market_details.copy_failed'), severity: 'danger' });
  }
}
