import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { useIsKnownTheft } from '../alerts/security/useSecurityAlertResponse';
import { useTokenAmount } from '../amounts/TransferProvider';
import { describeOrigin } from '../names/describeOrigin';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { ConfirmationSelectorsIDs } from '../testIds';

/** Who asks for what. A transfer has its amount in this place. */
export function Title() {
  const tw = useTailwind();
  const { origin } = useConfirmationRequest();
  const { subTitle } = useTitle();
  if (!subTitle) return null;
  return (
    <View style={tw('gap-1 pb-6')} testID={ConfirmationSelectorsIDs.TITLE}>
      <Text variant={TextVariant.HeadingLg}>{describeOrigin(origin)}</Text>
      <Text color={TextColor.TextAlternative}>{subTitle}</Text>
    </View>
  );
}

export function useTitle(): { title: string; subTitle?: string } {
  const transfer = useTokenAmount();
  if (useIsKnownTheft()) return { title: strings(transfer ? 'confirm.title.theft_address' : 'confirm.title.theft') };
  if (transfer) return { title: strings('confirm.title.transfer') };
  return {
    title: strings('confirm.title.contract_interaction'),
    subTitle: strings('confirm.sub_title.contract_interaction'),
  };
}
