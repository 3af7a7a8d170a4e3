import {
  AvatarIcon,
  ListItem,
  SensitiveText,
  SensitiveTextLength,
  Spinner,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { memo } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { MoneyActivityItemTestIds as ids } from '../testIds';
import type { MoneyActivityDisplayInfo } from './describe';

type MoneyActivityRowViewProps = {
  id: string;
  display: MoneyActivityDisplayInfo;
  privacyMode: boolean;
  onPress?: () => void;
};

/** One row of the money account's activity, the same for every source. */
export const MoneyActivityRowView = memo(function MoneyActivityRowView({
  id,
  display,
  privacyMode,
  onPress,
}: MoneyActivityRowViewProps) {
  const tw = useTailwind();
  const { description, label, primaryAmount, fiatAmount, isIncoming, icon, status } = display;
  const state =
    status === 'pending'
      ? strings('money.activity.pending_label')
      : status === 'failed'
        ? strings('money.activity.failed_label')
        : '';
  const amounts = privacyMode ? [] : [primaryAmount, fiatAmount];
  const color = status === 'failed' ? TextColor.TextAlternative : isIncoming ? TextColor.SuccessDefault : undefined;
  return (
    <ListItem
      avatar={
        <View testID={ids.ICON}>
          <AvatarIcon iconName={icon} />
        </View>
      }
      title={description}
      titleProps={{ numberOfLines: 1 }}
      description={[state, label].filter(Boolean).join(' · ')}
      descriptionProps={{ numberOfLines: 2, ...(status === 'failed' && { color: TextColor.ErrorDefault }) }}
      value={
        <View style={tw('flex-row items-center gap-2')}>
          {status === 'pending' ? (
            <View testID={ids.PENDING_SPINNER}>
              <Spinner />
            </View>
          ) : null}
          <SensitiveText
            isHidden={privacyMode}
            length={SensitiveTextLength.Short}
            fontWeight="medium"
            color={color}
            testID={ids.PRIMARY_AMOUNT}
          >
            {primaryAmount}
          </SensitiveText>
        </View>
      }
      subvalue={
        fiatAmount ? (
          <SensitiveText
            isHidden={privacyMode}
            length={SensitiveTextLength.Short}
            variant={TextVariant.BodySm}
            color={TextColor.TextAlternative}
            testID={ids.FIAT_AMOUNT}
          >
            {fiatAmount}
          </SensitiveText>
        ) : undefined
      }
      accessibilityLabel={[description, label, state, ...amounts].filter(Boolean).join(', ')}
      isInteractive={onPress !== undefined}
      onPress={onPress}
      testID={`${ids.ROW}-${id}`}
    />
  );
});
