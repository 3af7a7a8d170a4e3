/*
 * Draws the open tabs as a grid of thumbnails, or an empty state when there are none. The tabs,
 * their pictures and the actions come in as props from `useTabs`, so a press here only calls back
 * and the grid changes when new props arrive. Whether `tabs` is empty also decides the way out:
 * back to the page while there are tabs, or out through `onLeave` when there are none.
 */
import {
  AvatarFavicon,
  Button,
  ButtonIcon,
  ButtonIconSize,
  FontWeight,
  layout,
  Screen,
  TabEmptyState,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import { useState } from 'react';
import { Image, useWindowDimensions, View } from 'react-native';
import { useSelector } from 'react-redux';
import { useBackButton } from '~/hooks/useBackButton';
import { strings } from '~/locales/i18n';
import type { BrowserTabRecord } from '~/reducers/browser/types';
import { selectFavicons } from '~/selectors/browser';
import { getHost, getOrigin } from '~/util/browser';
import { BrowserViewSelectorsIDs as IDs } from '../testIds';
import type { useTabs } from './useTabs';

const GRID_COLUMNS = 2;
/**
 * The gap and the padding are used twice, in the style of the grid and in the sum for
 * `thumbWidth`. If the two uses differ, the thumbnails no longer fill the row exactly, and one
 * that is too wide wraps to a row of its own.
 */
const GRID_GAP = 12;
const GRID_PADDING = 16;

type TabListProps = Pick<
  ReturnType<typeof useTabs>,
  'tabs' | 'activeTabId' | 'thumbnails' | 'openTab' | 'activateTab' | 'dismissTab' | 'dismissAll' | 'hideList'
> & { onLeave(): void };

/**
 * The new-tab button wraps `openTab` in an arrow function, so that the press event is not passed
 * on as the `url` argument.
 */
export function TabList({ tabs, activeTabId, thumbnails, hideList, ...actions }: TabListProps) {
  // The lazy initial state creates one handler and keeps the same function for every render. It
  // therefore holds on to the first `hideList`, which works because that function only calls a
  // state setter with a fixed value. Returning true follows the React Native convention for a back
  // press that has been handled.
  const [onBack] = useState(() => () => {
    hideList();
    return true;
  });
  // Without tabs there is no page to return to, so no handler is given, just as the screen then
  // gets no `onBack`.
  useBackButton(tabs.length > 0 ? onBack : undefined);
  const tw = useTailwind();
  const width = Math.min(useWindowDimensions().width, layout.phoneWidth);
  // What is left after the two side paddings and the gap is shared by the columns. At a width of
  // 390 this is (390 - 32 - 12) / 2 = 173.
  const thumbWidth = (width - 2 * GRID_PADDING - GRID_GAP * (GRID_COLUMNS - 1)) / GRID_COLUMNS;
  const isEmpty = tabs.length === 0;
  return (
    <Screen
      testID={IDs.TABS_COMPONENT}
      title={
        <Text fontWeight={FontWeight.Bold} accessibilityRole="header" testID={IDs.TABS_OPENED_TITLE}>
          {strings('browser.opened_tabs')}
        </Text>
      }
      hasGutter={false}
      onBack={isEmpty ? undefined : hideList}
      onClose={isEmpty ? actions.onLeave : undefined}
      backButtonProps={{ testID: IDs.TABS_BACK_BUTTON }}
      headerEndAccessory={
        isEmpty ? null : (
          <TextButton onPress={actions.dismissAll} testID={IDs.CLOSE_ALL_TABS}>
            {strings('browser.close_all')}
          </TextButton>
        )
      }
      footer={
        <Button size="lg" isFullWidth startIconName="Add" onPress={() => actions.openTab()} testID={IDs.ADD_NEW_TAB}>
          {strings('browser.new_tab')}
        </Button>
      }
    >
      {isEmpty ? (
        <View style={tw('items-center px-6 pt-12')}>
          <TabEmptyState description={strings('browser.no_tabs')} testID={IDs.NO_TABS_MESSAGE} />
        </View>
      ) : (
        <View style={[tw('flex-row flex-wrap'), { gap: GRID_GAP, paddingHorizontal: GRID_PADDING }]}>
          {tabs.map((tab) => (
            <TabThumbnail
              key={tab.id}
              tab={tab}
              isActive={tab.id === activeTabId}
              width={thumbWidth}
              picture={thumbnails[tab.id]}
              onPress={() => actions.activateTab(tab)}
              onClose={() => actions.dismissTab(tab)}
            />
          ))}
        </View>
      )}
    </Screen>
  );
}

type TabThumbnailProps = {
  tab: BrowserTabRecord;
  isActive: boolean;
  width: number;
  /**
   * Absent until a picture of the tab has been taken; a large favicon and the host fill the space
   * instead.
   */
  picture?: string;
  onPress(): void;
  onClose(): void;
};

/**
 * The close button is a sibling of the large touch area, not a child, so closing a tab does not
 * also activate it. Inactive tiles have a border of the same thickness, only transparent, so the
 * content does not shift when the active tab changes.
 */
function TabThumbnail({ tab, isActive, width, picture, onPress, onClose }: TabThumbnailProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const host = getHost(tab.url ?? '') ?? strings('browser.new_tab');
  // Icons are looked up by origin and not by full address, so tabs on different pages of one site
  // share an icon.
  const icon = useSelector(selectFavicons)[getOrigin(tab.url ?? '') ?? ''];
  const src = icon ? { uri: icon } : undefined;
  return (
    <View
      style={[
        tw('overflow-hidden rounded-2xl bg-section'),
        {
          width,
          height: 0.98 * width,
          borderWidth: 2,
          borderColor: isActive ? colors['primary-default'] : 'transparent',
        },
      ]}
    >
      <Touchable
        testID={`browser-tab-${tab.id}`}
        accessibilityLabel={tab.title ? `${tab.title}, ${host}` : host}
        accessibilityState={{ selected: isActive }}
        onPress={onPress}
        style={tw('flex-1')}
      >
        <View style={tw('h-11 flex-row items-center gap-2 pl-3 pr-11')}>
          <AvatarFavicon name={host} src={src} size="xs" />
          <Text variant={TextVariant.BodySm} numberOfLines={1} twClassName="min-w-0 flex-1">
            {tab.title || host}
          </Text>
        </View>
        {picture ? (
          <Image source={{ uri: picture }} resizeMode="cover" style={{ flex: 1 }} />
        ) : (
          <View style={tw('flex-1 items-center justify-center gap-3 bg-default px-3')}>
            <AvatarFavicon name={host} src={src} size="xl" />
            <Text
              variant={TextVariant.BodySm}
              color={TextColor.TextAlternative}
              maxFontSizeMultiplier={1}
              twClassName="text-center"
            >
              {host}
            </Text>
          </View>
        )}
      </Touchable>
      <ButtonIcon
        iconName="Close"
        size={ButtonIconSize.Sm}
        accessibilityLabel={strings('browser.close_tab', { name: tab.title || host })}
        onPress={onClose}
        style={{ position: 'absolute', top: 8, right: 8 }}
        testID={IDs.BROWSER_CLOSE_BUTTON}
      />
    </View>
  );
}
