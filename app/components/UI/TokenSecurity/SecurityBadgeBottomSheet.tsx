/*
 * Draws the sheet that explains a token's rating, entirely from route params: it fetches nothing
 * itself. useTokenActionGuard fills those params and sets onProceed to the action it held back, so
 * pressing proceed resumes what the user started. With onProceed the footer offers proceed and go
 * back; without it there is a single close button. The severity param also decides which findings
 * become tags.
 */
import {
  type BottomSheetRef,
  Button,
  ButtonRow,
  Icon,
  type IconColor,
  type IconName,
  IconSize,
  Tag,
  Text,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import { getFeatureTags } from './resultTypes';
import { TokenSecuritySelectorsIDs as ids } from './testIds';

export type SecurityBadgeSheetParams = {
  icon: IconName;
  iconColor: IconColor;
  title: string;
  description: string;
  /**
   * The rating's type, passed to getFeatureTags to select findings. It is not shown as text.
   */
  severity: string;
  features: readonly { featureId: string }[];
  tokenSymbol: string;
  tokenAddress: string;
  chainId: string;
  /**
   * The origin that the guard's caller named for analytics. The sheet does not read it.
   */
  source: string;
  /** Continues with the user's action. Without it the sheet only explains the rating. */
  onProceed?: () => void;
};

/** Shows the security findings about a token before the user acts on it. */
export function SecurityBadgeBottomSheet() {
  const tw = useTailwind();
  const navigation = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  const { icon, iconColor, title, description, severity, features, onProceed } = useParams<SecurityBadgeSheetParams>();
  // For example, a Malicious token with five matching findings gets three tags and a last one that
  // counts the other 2.
  const { tags, remainingCount } = getFeatureTags(features, severity);
  const close = () => sheet.current?.onCloseBottomSheet();

  // The proceed button hands onProceed to the sheet's close call instead of calling it directly,
  // so the sheet controls when the action runs.
  return (
    <TitledSheet
      ref={sheet}
      title={title}
      goBack={() => goBackIfFocused(navigation)}
      testID={ids.SHEET}
      footer={
        onProceed ? (
          <ButtonRow>
            <Button
              isFullWidth
              variant="secondary"
              onPress={() => sheet.current?.onCloseBottomSheet(onProceed)}
              testID={ids.SHEET_PROCEED}
            >
              {strings('security_trust.sheet.proceed')}
            </Button>
            <Button isFullWidth onPress={close} testID={ids.SHEET_CLOSE}>
              {strings('security_trust.sheet.go_back')}
            </Button>
          </ButtonRow>
        ) : (
          <Button isFullWidth onPress={close} testID={ids.SHEET_CLOSE}>
            {strings('security_trust.sheet.close')}
          </Button>
        )
      }
    >
      <View style={tw('gap-4 pb-2')}>
        <Icon name={icon} color={iconColor} size={IconSize.Xl} />
        <Text color={TextColor.TextAlternative}>{description}</Text>
        {tags.length > 0 ? (
          <View style={tw('flex-row flex-wrap gap-2')}>
            {tags.map(({ label }) => (
              <Tag key={label}>{label}</Tag>
            ))}
            {remainingCount > 0 ? <Tag>{strings('security_trust.more', { count: remainingCount })}</Tag> : null}
          </View>
        ) : null}
      </View>
    </TitledSheet>
  );
}
