import {
  FontWeight,
  Icon,
  IconColor,
  SelectButton,
  SelectButtonVariant,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useIsWindowShort,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { TokenAvatar } from '~/components/UI/Tokens';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { formatPercent } from '~/util/earn';
import type { EarnToken } from '../earnTokens/types';
import { EARN_INPUT_VIEW_ACTIONS, type EarnInputViewAction } from './actions';
import { EarnInputSelectorsIDs } from './testIds';

type EarnTokenSelectorProps = {
  token: EarnToken;
  action: EarnInputViewAction;
  /** Formatted for display. */
  balance: string;
};

/** The token of the amount. A press opens the list of tokens. */
export function EarnTokenSelector({ token, action, balance }: EarnTokenSelectorProps) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  const isWindowShort = useIsWindowShort();
  const { navigate } = useNavigation<NavigationReference>();
  const { address, chainId, experience, image, name, symbol } = token;
  const isDeposit = action === EARN_INPUT_VIEW_ACTIONS.DEPOSIT;
  const tokenFilter = {
    includeNativeTokens: isDeposit,
    includeStakingTokens: !isDeposit,
    includeLendingTokens: isDeposit,
    includeReceiptTokens: !isDeposit,
  };
  const openList = () =>
    navigate('StakeModals', {
      screen: RouteNames.STAKING.MODALS.EARN_TOKEN_LIST,
      params: { tokenFilter, onItemPressScreen: action },
    });
  return (
    <SelectButton
      variant={SelectButtonVariant.Bare}
      accessibilityLabel={strings('earn_amount.choose_token', { name })}
      onPress={openList}
      twClassName="min-h-18 justify-between"
      testID={EarnInputSelectorsIDs.TOKEN_SELECTOR}
      startAccessory={
        // The view centres the avatar beside the two lines of text.
        <View>
          <TokenAvatar address={address} chainId={chainId} name={symbol} image={image} />
        </View>
      }
      endAccessory={<Icon name="ArrowRight" color={IconColor.IconAlternative} />}
    >
      <View style={tw('grow shrink pl-2', !isEnlarged && 'flex-row items-center justify-between gap-4')}>
        <View style={tw('shrink')}>
          <Text fontWeight={FontWeight.Medium} numberOfLines={isWindowShort ? 1 : 2}>
            {name}
          </Text>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings(`earn_amount.experience.${experience.type}`)}
          </Text>
        </View>
        <View style={tw(!isEnlarged && 'items-end')}>
          {experience.apr ? (
            <Text fontWeight={FontWeight.Medium} color={TextColor.SuccessDefault}>
              {strings('earn_amount.apr', { rate: formatPercent(experience.apr) })}
            </Text>
          ) : null}
          <Text
            variant={TextVariant.BodySm}
            color={TextColor.TextAlternative}
            twClassName={isEnlarged ? '' : 'text-right'}
          >
            {balance}
          </Text>
        </View>
      </View>
    </SelectButton>
  );
}
