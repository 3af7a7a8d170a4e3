/*
 * Renders one tile for each home category, and a press opens the feed with the same ID. Titles
 * come from the feed registry, so a tile and its feed share one text key, while the icon is chosen
 * here. The list is built once at load, but the texts are looked up on each render.
 */
import {
  FontWeight,
  Icon,
  type IconName,
  Text,
  TextVariant,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { PredictEventValues } from '@nembra/predict-controller';
import { View } from 'react-native';
import { strings, type TextKey } from '~/locales/i18n';
import { PREDICT_FEED_REGISTRY, type PredictFeedId } from '../feeds/registry';
import { useOpenFeed } from '../frame/useOpenFeed';
import { PredictHomeSelectorsIDs } from '../testIds';
import { SectionTitle } from './SectionTitle';

/**
 * The prefix is completed with the category, as in `predict-home-categories-tile-sports`.
 */
export const PREDICT_CATEGORIES_SECTION_TEST_IDS = {
  SECTION: PredictHomeSelectorsIDs.CATEGORIES_SECTION,
  HEADER: 'predict-home-categories-header',
  TILE_PREFIX: 'predict-home-categories-tile',
} as const;
const ids = PREDICT_CATEGORIES_SECTION_TEST_IDS;

/**
 * The ID has to exist in the registry, since reading `titleKey` of a missing entry would throw
 * while the module loads. The cast only informs the compiler; nothing checks the key at runtime.
 */
const tileOf = (id: PredictFeedId, iconName: IconName) => ({
  id,
  titleKey: PREDICT_FEED_REGISTRY[id].titleKey as TextKey,
  iconName,
});

/**
 * The order here is the order on the screen.
 */
export const PREDICT_HOME_CATEGORIES = [
  tileOf('politics', 'Global'),
  tileOf('sports', 'Trophy'),
  tileOf('crypto', 'MoneyBag'),
];

/** Links to the feeds of all categories. */
export function CategoriesSection() {
  const tw = useTailwind();
  const openFeed = useOpenFeed();
  // Three enlarged names side by side would be cut off.
  const isStacked = useIsTextEnlarged();
  return (
    <View style={tw('pb-6')} testID={ids.SECTION}>
      <SectionTitle title={strings('predict.home.categories')} testID={ids.HEADER} />
      <View style={tw('gap-2', !isStacked && 'flex-row')}>
        {PREDICT_HOME_CATEGORIES.map(({ id, titleKey, iconName }) => (
          <Touchable
            key={id}
            onPress={() => openFeed({ feedId: id, entryPoint: PredictEventValues.ENTRY_POINT.HOME_SECTION })}
            style={tw(
              'items-center justify-center gap-2 rounded-2xl bg-muted p-2',
              isStacked ? 'min-h-14 flex-row' : 'min-h-20 flex-1',
            )}
            pressedStyle={tw('bg-background-muted-pressed')}
            testID={`${ids.TILE_PREFIX}-${id}`}
          >
            <Icon name={iconName} />
            <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} numberOfLines={1}>
              {strings(titleKey)}
            </Text>
          </Touchable>
        ))}
      </View>
    </View>
  );
}
