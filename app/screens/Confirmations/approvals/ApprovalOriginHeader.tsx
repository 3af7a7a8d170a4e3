/*
 * Shows who asks for an approval: an icon and a name derived from the request's origin, a subtitle
 * and a trust icon. A warning line is added when the request came through a link or a QR code.
 */
import { AvatarFavicon, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { BuildConstants } from '~/constants/BuildConstants';
import { strings } from '~/locales/i18n';
import { describeOrigin } from '../names/describeOrigin';
import { OriginTrustIcon } from '../names/OriginTrustIcon';
import { useConfirmationRequest } from '../request/useConfirmationRequest';

export const APPROVE_TRANSACTION_ORIGIN_PILL = 'approve_transaction_origin_pill';
/**
 * The header compares the origin with these by strict equality, so a request must carry exactly
 * one of them to get the warning.
 */
export const { ORIGIN_DEEPLINK, ORIGIN_QR_CODE } = BuildConstants.DEEPLINKS;

/** The site that asks for an approval, in small text above the amount. */
export function ApprovalOriginHeader({ subTitle }: { subTitle: string }) {
  const tw = useTailwind();
  const { origin } = useConfirmationRequest();
  const name = describeOrigin(origin);
  // These two origins tell how the request arrived, not which site sent it. Within the warning,
  // whatever is not the QR code is therefore the link.
  const isUnknown = origin === ORIGIN_DEEPLINK || origin === ORIGIN_QR_CODE;
  return (
    <View style={tw('gap-3')}>
      <View style={tw('flex-row items-center gap-4')} testID={APPROVE_TRANSACTION_ORIGIN_PILL}>
        <AvatarFavicon name={name} size="lg" />
        <View style={tw('flex-1')}>
          <Text variant={TextVariant.HeadingSm}>{name}</Text>
          <Text color={TextColor.TextAlternative}>{subTitle}</Text>
        </View>
        <OriginTrustIcon />
      </View>
      {isUnknown ? (
        <Text color={TextColor.WarningDefault}>
          {strings(origin === ORIGIN_QR_CODE ? 'confirm.origin.from_code' : 'confirm.origin.from_link')}
        </Text>
      ) : null}
    </View>
  );
}
