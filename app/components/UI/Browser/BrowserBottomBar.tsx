/*
 * Draws the row of page and tab controls below a web page. It keeps no state: the props decide
 * which buttons are enabled, and presses go straight to the callbacks. Browser builds those props
 * from the controls of the tab that draws the bar and from the shared tab and bookmark managers.
 */
import {
  ButtonIcon,
  FontWeight,
  Text,
  TextVariant,
  Touchable,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { strings } from '~/locales/i18n';
import { BrowserViewSelectorsIDs as IDs } from './testIds';

type BrowserBottomBarProps = {
  tabCount: number;
  canGoBack: boolean;
  canGoForward: boolean;
  /** Undefined if there is no page. */
  onReload?: () => void;
  /**
   * Picks both the icon and the spoken label, so it must describe the same page that onBookmark
   * toggles.
   */
  isBookmarked: boolean;
  /**
   * Undefined disables the star. Browser leaves it out while the tab has no page to save.
   */
  onBookmark?: () => void;
  onGoBack(): void;
  onGoForward(): void;
  /**
   * Handed to the button as it is, so an argument from the press would reach it. Browser wraps
   * openTab in an arrow function, because that method's first parameter is an address.
   */
  onOpenTab(): void;
  onShowTabs(): void;
};

export function BrowserBottomBar({
  tabCount,
  canGoBack,
  canGoForward,
  isBookmarked,
  ...actions
}: BrowserBottomBarProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  // The padding below is the larger of this inset and 12: an inset of 34 gives 34, and an inset of
  // 0 gives 12.
  const { bottom } = useSafeAreaInsets();
  return (
    <View
      style={[
        tw('flex-row items-center justify-between border-t border-muted bg-default px-7 pt-3'),
        { paddingBottom: Math.max(bottom, 12) },
      ]}
    >
      <ButtonIcon
        iconName="ArrowLeft"
        accessibilityLabel={strings('browser.page_back')}
        isDisabled={!canGoBack}
        onPress={actions.onGoBack}
        testID={IDs.BACK_BUTTON}
      />
      <ButtonIcon
        iconName="ArrowRight"
        accessibilityLabel={strings('browser.forward')}
        isDisabled={!canGoForward}
        onPress={actions.onGoForward}
        testID={IDs.FORWARD_BUTTON}
      />
      <ButtonIcon
        iconName="Refresh"
        accessibilityLabel={strings('browser.reload')}
        isDisabled={!actions.onReload}
        onPress={actions.onReload}
        testID={IDs.RELOAD_BUTTON}
      />
      <ButtonIcon
        iconName={isBookmarked ? 'StarFilled' : 'Star'}
        accessibilityLabel={strings(isBookmarked ? 'browser.remove_bookmark' : 'browser.add_bookmark')}
        isDisabled={!actions.onBookmark}
        onPress={actions.onBookmark}
        testID={IDs.BOOKMARK_BUTTON}
      />
      <ButtonIcon
        iconName="Add"
        accessibilityLabel={strings('browser.new_tab')}
        onPress={actions.onOpenTab}
        testID={IDs.NEW_TAB_BUTTON}
      />
      <Touchable
        accessibilityLabel={strings('browser.tabs', { count: tabCount })}
        onPress={actions.onShowTabs}
        drawnSize={28}
        style={[
          tw('h-7 w-7 items-center justify-center rounded-lg'),
          { borderWidth: 2, borderColor: colors['icon-default'] },
        ]}
        testID={IDs.TABS_BUTTON}
      >
        <Text variant={TextVariant.BodyXs} fontWeight={FontWeight.Bold} testID={IDs.TABS_NUMBER}>
          {tabCount}
        </Text>
      </Touchable>
    </View>
  );
}
