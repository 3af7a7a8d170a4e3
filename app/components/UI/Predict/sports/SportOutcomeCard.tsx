import {
  ButtonIcon,
  ButtonIconSize,
  FontWeight,
  Tag,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { memo, type ReactNode } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { BuyPress } from '../entry/useBuyPress';
import { PriceButton } from '../parts/PriceButton';
import type { OutcomeButton } from './buttons';

export const PREDICT_SPORT_OUTCOME_CARD_TEST_IDS = {
  CONTAINER: 'predict-sport-outcome-card',
  TITLE: 'predict-sport-outcome-card-title',
  SUBTITLE: 'predict-sport-outcome-card-subtitle',
  REG_TIME_TAG: 'predict-sport-outcome-card-reg-time-tag',
  REG_TIME_INFO_BUTTON: 'predict-sport-outcome-card-reg-time-info-button',
  BUTTONS: 'predict-sport-outcome-card-buttons',
  LINE_SELECTOR: 'predict-sport-outcome-card-line-selector',
} as const;
const ids = PREDICT_SPORT_OUTCOME_CARD_TEST_IDS;

type Props = {
  title: string;
  subtitle?: string;
  buttons: readonly OutcomeButton[];
  onBuyPress?: BuyPress;
  /** Shows that the market only counts regular time. */
  showRegTimeTag?: boolean;
  onPressRegTimeInfo?: () => void;
  /** Shown above the buttons, for example to select a line. */
  children?: ReactNode;
  testID?: string;
};

/** The card of one market of a game. */
export const SportOutcomeCard = memo(function SportOutcomeCard({
  title,
  subtitle,
  buttons,
  onBuyPress,
  showRegTimeTag,
  onPressRegTimeInfo,
  children,
  testID = ids.CONTAINER,
}: Props) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  const isStacked = isEnlarged && (buttons.length > 2 || buttons.some(({ label }) => label.length > 4));
  return (
    <View style={tw('mb-3 gap-3 rounded-2xl border border-muted p-4')} testID={testID}>
      {/* Beside the tag, an enlarged title would break between its letters. */}
      <View style={tw('flex-row items-center gap-2', isEnlarged && 'flex-wrap')}>
        <View style={tw(isEnlarged ? 'w-full' : 'flex-1')}>
          <Text variant={TextVariant.BodyMd} fontWeight={FontWeight.Medium} numberOfLines={2} testID={ids.TITLE}>
            {title}
          </Text>
          {subtitle ? (
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} testID={ids.SUBTITLE}>
              {subtitle}
            </Text>
          ) : null}
        </View>
        {showRegTimeTag ? (
          <>
            <Tag testID={ids.REG_TIME_TAG}>{strings('predict.reg_time_info.tag')}</Tag>
            <ButtonIcon
              iconName="Info"
              size={ButtonIconSize.Sm}
              accessibilityLabel={strings('predict.reg_time_info.title')}
              onPress={onPressRegTimeInfo}
              testID={ids.REG_TIME_INFO_BUTTON}
            />
          </>
        ) : null}
      </View>
      {children}
      <View style={tw('gap-2', !isStacked && 'flex-row')} testID={ids.BUTTONS}>
        {buttons.map(({ label, price, variant, teamColor, outcome, token }) => (
          <View key={token.id} style={isStacked ? undefined : tw('flex-1')}>
            <PriceButton
              label={label}
              accessibilityLabel={`${title}, ${label}`}
              price={price}
              variant={variant}
              teamColor={teamColor}
              onPress={onBuyPress && (() => onBuyPress(outcome, token))}
              testID={`${testID}-buy-${token.id}`}
            />
          </View>
        ))}
      </View>
    </View>
  );
});
