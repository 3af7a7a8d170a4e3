/*
 * Shows the selected account's avatar in each available style, side by side, and stores the style
 * that is pressed. The previews share one address, so they differ in style alone. The mark for the
 * chosen style is read from the store, so it moves once the dispatched change has arrived there.
 */
import { AvatarAccount, Text, TextColor, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { setAvatarAccountType } from '~/actions/settings';
import { strings } from '~/locales/i18n';
import { getAvatarAccountVariant } from '~/screens/Accounts';
import { selectSelectedInternalAccountFormattedAddress } from '~/selectors/accountsController';
import { selectAvatarAccountType } from '~/selectors/settings';
import { Setting } from '../controls/Setting';

/**
 * Each name is at once the stored value, the React key and the end of a text key, so a new style
 * also needs a text under app_settings.avatars.
 */
const STYLES = ['Nembricon', 'JazzIcon', 'Blockies'] as const;

export function AvatarStyleSetting() {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const address = useSelector(selectSelectedInternalAccountFormattedAddress) ?? '';
  const chosen = useSelector(selectAvatarAccountType);
  // Each preview has a border of the same width, transparent unless chosen, so that a new choice
  // does not shift the layout.
  return (
    <Setting title={strings('app_settings.avatar_title')}>
      <View accessibilityRole="radiogroup" style={tw('flex-row')}>
        {STYLES.map((style) => (
          <Touchable
            key={style}
            accessibilityRole="radio"
            aria-checked={style === chosen}
            onPress={() => dispatch(setAvatarAccountType(style))}
            style={tw('flex-1 items-center gap-1')}
          >
            <View
              style={tw(
                'rounded-2xl border-2 p-0.5',
                style === chosen ? 'border-primary-default' : 'border-transparent',
              )}
            >
              <AvatarAccount address={address} variant={getAvatarAccountVariant(style)} />
            </View>
            <Text
              variant={TextVariant.BodySm}
              color={style === chosen ? TextColor.TextDefault : TextColor.TextAlternative}
            >
              {strings(`app_settings.avatars.${style}`)}
            </Text>
          </Touchable>
        ))}
      </View>
    </Setting>
  );
}
