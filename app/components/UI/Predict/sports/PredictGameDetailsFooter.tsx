import {
  BottomSheet,
  BottomSheetHeader,
  ButtonIcon,
  ButtonIconSize,
  FontWeight,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import type { PredictGame } from '@nembra/predict-controller';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { MarketActions } from '../details/getBets';
import { MarketDetailsAbout } from '../details/MarketDetailsAbout';
import { PredictActionButtons } from '../details/PredictActionButtons';
import { formatTraded } from '../parts/formatTraded';
import { getGameStatusText } from '../parts/GameStatus';
import { PREDICT_GAME_DETAILS_FOOTER as base, PREDICT_GAME_DETAILS_FOOTER_TEST_IDS as ids } from '../testIds';

/**
 * The buttons to bet on the winner. Render the sheet with the rules elsewhere, because the footer is too low for it.
 */
export function PredictGameDetailsFooter({ onInfoPress, ...actions }: MarketActions & { onInfoPress: () => void }) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-2')} testID={base}>
      <View style={tw('flex-row items-center gap-1')}>
        <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} testID={base + ids.LABEL}>
          {strings('predict.sports.who_wins')}
        </Text>
        <ButtonIcon
          iconName="Info"
          size={ButtonIconSize.Sm}
          accessibilityLabel={strings('predict.market_details.tab_about')}
          onPress={onInfoPress}
          testID={base + ids.INFO_BUTTON}
        />
        <Text
          variant={TextVariant.BodySm}
          color={TextColor.TextAlternative}
          style={tw('flex-1 text-right')}
          testID={base + ids.VOLUME}
        >
          {formatTraded(actions.market.volume)}
        </Text>
      </View>
      <View testID={base + ids.ACTION_BUTTONS}>
        <PredictActionButtons {...actions} />
      </View>
    </View>
  );
}

/** The start time of the game, and the rules of its markets. */
export function PredictGameAboutSheet({
  market,
  game,
  onClose,
}: Pick<MarketActions, 'market'> & { game: PredictGame; onClose: () => void }) {
  const tw = useTailwind();
  return (
    <BottomSheet isScrollable onClose={onClose} testID="predict-game-about-sheet">
      <BottomSheetHeader>{market.title}</BottomSheetHeader>
      <View style={tw('px-6 pb-6')}>
        <Text variant={TextVariant.BodyMd}>{getGameStatusText(game)}</Text>
        <MarketDetailsAbout market={market} />
      </View>
    </BottomSheet>
  );
}
