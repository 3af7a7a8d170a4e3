import {
  Button,
  FontWeight,
  Screen,
  SegmentedControl,
  Text,
  TextVariant,
  toast,
  useTailwind,
  WordMark,
} from '@nembra/design-system';
import { getPerpsDisplaySymbol, PERPS_CONSTANTS, type PerpsPosition } from '@nembra/perps-controller';
import { useNavigation } from '@react-navigation/native';
import { type Ref, useRef, useState } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { share } from '~/platform/share';
import { viewPicture } from '~/platform/view-picture';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { formatPercentage, formatPerpsPrice } from '~/util/perps';
import { getReturnAt } from '../maths/tpsl';
import { getPositionDirection } from '../orders/orderRules';
import { PerpsAssetLogo } from '../parts/PerpsAssetLogo';
import { PerpsHeroCardSelectorsIDs as ids } from '../testIds';

export type HeroCardParams = {
  position: PerpsPosition;
  /** The current price, or the price at which the position was closed. */
  price: number;
};

const CARDS = ['prices', 'plain'] as const;

/** The picture has fixed colours, independent of the user's theme. */
const CARD = { ground: '#171717', quiet: '#9A9A9A', text: '#FFFFFF', gain: '#4CC38A', loss: '#FF8589' };

/** Creates a picture of a position's return for sharing. It never contains amounts of money. */
export function PerpsHeroCardView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { position, price } = useParams<HeroCardParams>();
  const [selected, setSelected] = useState<(typeof CARDS)[number]>('prices');
  const card = useRef<View>(null);
  const [isBusy, setBusy] = useState(false);

  const captureCard = async () => {
    if (!card.current) return null;
    try {
      return await viewPicture.read(card.current);
    } catch (error) {
      AppLogger.error(error, {
        tags: { feature: PERPS_CONSTANTS.FeatureName },
        context: { name: 'PerpsHeroCardView.captureCard', data: {} },
      });
      return null;
    }
  };
  const send = async () => {
    setBusy(true);
    const content = await captureCard();
    try {
      if (!content) throw new Error('The card could not be drawn');
      const name = `${getPerpsDisplaySymbol(position.symbol).replace(/[^\w-]+/g, '-')}.png`;
      await share.file({ name, mimeType: 'image/png', content });
    } catch (error) {
      if (content) AppLogger.error(error, 'A position could not be shared');
      toast({ title: strings('perps.hero_card.failed'), severity: 'danger' });
    }
    setBusy(false);
  };

  return (
    <Screen
      title={strings('perps.hero_card.title')}
      onBack={goBack}
      testID={ids.CONTAINER}
      footer={
        <Button isFullWidth startIconName="Share" isLoading={isBusy} onPress={() => void send()} testID={ids.SHARE}>
          {strings('perps.hero_card.share')}
        </Button>
      }
    >
      <SegmentedControl
        options={CARDS.map((value) => ({ value, label: strings(`perps.hero_card.${value}`) }))}
        value={selected}
        onChange={setSelected}
      />
      <View style={tw('flex-1 justify-center py-6')}>
        <HeroCard ref={card} position={position} price={price} hasPrices={selected === 'prices'} />
      </View>
    </Screen>
  );
}

function HeroCard({
  ref,
  position,
  price,
  hasPrices,
}: {
  ref: Ref<View>;
  position: PerpsPosition;
  price: number;
  hasPrices: boolean;
}) {
  const tw = useTailwind();
  const { symbol, size, leverage, entryPrice } = position;
  const percent = getReturnAt(price, position);
  const side = strings(
    getPositionDirection(size) === 'short' ? 'perps.market.short_lowercase' : 'perps.market.long_lowercase',
  );
  const rows = [
    { label: strings('perps.hero_card.entry'), value: formatPerpsPrice(entryPrice) },
    { label: strings('perps.hero_card.price'), value: formatPerpsPrice(price) },
  ];
  return (
    <View ref={ref} collapsable={false} style={[tw('gap-10 p-6'), { backgroundColor: CARD.ground }]} testID={ids.CARD}>
      <WordMark size={24} color={CARD.text} />
      <View style={tw('gap-3')}>
        <View style={tw('flex-row items-center gap-3')}>
          <PerpsAssetLogo symbol={symbol} size={32} />
          <Text fontWeight={FontWeight.Medium} style={{ color: CARD.text, flexShrink: 1 }}>
            {`${getPerpsDisplaySymbol(symbol)}, ${leverage.value}x ${side}`}
          </Text>
        </View>
        <Text
          variant={TextVariant.DisplayLg}
          numberOfLines={1}
          adjustsFontSizeToFit
          style={{ color: percent < 0 ? CARD.loss : CARD.gain }}
        >
          {formatPercentage(percent)}
        </Text>
      </View>
      {hasPrices ? (
        <View style={tw('flex-row gap-10')}>
          {rows.map(({ label, value }) => (
            <View key={label} style={tw('gap-1')}>
              <Text variant={TextVariant.BodySm} style={{ color: CARD.quiet }}>
                {label}
              </Text>
              <Text fontWeight={FontWeight.Medium} style={{ color: CARD.text }}>
                {value}
              </Text>
            </View>
          ))}
        </View>
      ) : null}
    </View>
  );
}
