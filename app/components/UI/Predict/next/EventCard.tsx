import {
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  ImageOrSvg,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  type TouchableProps,
  useTailwind,
} from '@nembra/design-system';
import type { NextVenueEvent, NextVenueMarket, NextVenueOutcome } from '@nembra/predict-controller';
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { strings } from '~/locales/i18n';
import { withCurrencySign } from '~/util/amounts';
import { type DecimalValue, formatAskPrice, formatMultiplier, formatVolume, getAskPricePercent } from './format';

type Part = { children: ReactNode; style?: StyleProp<ViewStyle>; testID?: string };
export type OrderPress = (event: NextVenueEvent, market: NextVenueMarket, outcome: NextVenueOutcome) => void;

/** The colours of a row by its answer. */
const ROW_BACKGROUND = { neutral: 'bg-muted', yes: 'bg-success-muted', no: 'bg-error-muted' } as const;
const ROW_TEXT = { neutral: TextColor.TextDefault, yes: TextColor.SuccessDefault, no: TextColor.ErrorDefault } as const;
export type OutcomeColor = keyof typeof ROW_BACKGROUND;

function Root({ children, style, testID }: Part) {
  const tw = useTailwind();
  return (
    <View style={style ?? tw('mb-3 gap-3 rounded-2xl border border-muted p-4')} testID={testID}>
      {children}
    </View>
  );
}

const Pressable = ({ children, ...props }: TouchableProps) => <Touchable {...props}>{children}</Touchable>;

function Header({ children, style }: Part) {
  const tw = useTailwind();
  return <View style={style ?? tw('flex-row items-center gap-3')}>{children}</View>;
}

function Title({ children, numberOfLines = 2 }: { children: string; numberOfLines?: number }) {
  const tw = useTailwind();
  return (
    <Text variant={TextVariant.HeadingSm} numberOfLines={numberOfLines} style={tw('flex-1')}>
      {children}
    </Text>
  );
}

function Picture({ source, testID }: { source: string; testID?: string }) {
  const tw = useTailwind();
  return (
    <View aria-hidden style={tw('overflow-hidden rounded-lg')}>
      <ImageOrSvg key={source} src={{ uri: source }} width={40} height={40} testID={testID} />
    </View>
  );
}

const Body = ({ children, style }: Part) => <View style={style}>{children}</View>;

function Footer({ children, testID }: Part) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row flex-wrap items-center justify-between gap-x-3')} testID={testID}>
      {children}
    </View>
  );
}

function MetadataTag({ children, testID }: { children: string; testID?: string }) {
  const tw = useTailwind();
  return (
    <View style={tw('rounded-lg bg-muted px-2 py-1')} testID={testID}>
      <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} color={TextColor.TextAlternative}>
        {children}
      </Text>
    </View>
  );
}

function Volume({ value, testID }: { value: DecimalValue; testID?: string }) {
  const volume = formatVolume(value);
  if (!volume) return null;
  return (
    <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} testID={testID}>
      {strings('predict.next.volume', { amount: withCurrencySign(volume) })}
    </Text>
  );
}

function MoreMarkets({ count, onPress, testID }: { count: number; onPress: () => void; testID?: string }) {
  const tw = useTailwind();
  if (count <= 0) return null;
  const more = strings('predict.card.more_outcomes', { count });
  return (
    <Touchable
      drawnSize={24}
      accessibilityLabel={more}
      onPress={onPress}
      style={tw('flex-row items-center gap-1')}
      testID={testID}
    >
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {more}
      </Text>
      <Icon name="ArrowRight" size={IconSize.Sm} color={IconColor.IconAlternative} />
    </Touchable>
  );
}

type OutcomeRowProps = {
  event: NextVenueEvent;
  market: NextVenueMarket;
  outcome: NextVenueOutcome;
  color: OutcomeColor;
  label?: string;
  onOrder?: OrderPress;
  testID?: string;
};

/** The name of an outcome, its chance, its payout multiplier and its price. */
function OutcomeRow({ event, market, outcome, color, label = outcome.label, onOrder, testID }: OutcomeRowProps) {
  const tw = useTailwind();
  const percent = getAskPricePercent(outcome.askPrice);
  const multiplier = formatMultiplier(outcome.askPrice);
  const price = formatAskPrice(outcome.askPrice) ?? '-';
  return (
    <View style={tw('min-h-11 flex-row items-center gap-3')}>
      <View style={tw('flex-1 gap-1')}>
        <Text variant={TextVariant.BodyMd} fontWeight={FontWeight.Medium} numberOfLines={1}>
          {label}
        </Text>
        {percent === undefined ? null : (
          <View
            testID={testID && `${testID}-bar`}
            style={[tw('h-1 rounded-full', ROW_BACKGROUND[color]), { width: `${percent}%` }]}
          />
        )}
      </View>
      {multiplier ? (
        <Text
          variant={TextVariant.BodySm}
          fontWeight={FontWeight.Medium}
          color={TextColor.TextAlternative}
          style={tw('text-right')}
        >
          {multiplier}
        </Text>
      ) : null}
      <Touchable
        accessibilityLabel={`${label}, ${price}`}
        onPress={() => onOrder?.(event, market, outcome)}
        style={[tw('min-h-11 items-center justify-center rounded-xl px-2', ROW_BACKGROUND[color]), { minWidth: 64 }]}
        pressedStyle={{ opacity: 0.7 }}
        testID={testID}
      >
        <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} color={ROW_TEXT[color]}>
          {price}
        </Text>
      </Touchable>
    </View>
  );
}

function Actions({ children }: { children: ReactNode }) {
  const tw = useTailwind();
  return <View style={tw('flex-row gap-2')}>{children}</View>;
}

/** The parts of the second venue's cards. */
export const EventCard = {
  Root,
  Pressable,
  Header,
  Title,
  Image: Picture,
  Body,
  Footer,
  MetadataTag,
  Volume,
  MoreMarkets,
  OutcomeRow,
  Actions,
};
