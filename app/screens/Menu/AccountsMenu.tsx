/*
 * Lays out the menu from two static lists: tiles at the top, then groups of rows separated by
 * lines. The store decides only which groups appear; tiles and rows get their whole entry as
 * props. Scanning and locking are handed to `useOpenScanner` and `askToLock`, so the screen keeps
 * no state of its own.
 */
import { Button, ButtonIcon, ButtonSize, Screen, Text, TextVariant, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { shallowEqual, useSelector } from 'react-redux';
import { DestinationRow, DestinationTile, selectIsOffered } from '~/components/UI/DestinationRow';
import { strings } from '~/locales/i18n';
import { askToLock } from '~/screens/Settings';
import type { RootState } from '~/store/types';
import { MENU_ENTRIES, MENU_TILES } from './menuEntries';
import { AccountsMenuSelectorsIDs as IDs } from './testIds';
import { useOpenScanner } from './useOpenScanner';

/**
 * One offered entry is enough to keep a group, and the group then passes on all its entries.
 * Dropping the others here avoids an empty block with a line above it: with three groups and
 * nothing offered in the second, two remain, with one line between them.
 */
const selectFilledGroups = (state: RootState) =>
  Object.values(MENU_ENTRIES).filter((entries) => entries.some((entry) => selectIsOffered(state, entry)));

/** The main menu: every feature without its own tab, the scanner, and the lock button. */
export function AccountsMenu() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const openScanner = useOpenScanner();
  // `filter` builds a new array on each call, but its items are the same arrays from
  // `MENU_ENTRIES`. `shallowEqual` therefore skips the render while the same groups remain.
  const groups = useSelector(selectFilledGroups, shallowEqual);

  return (
    <Screen
      testID={IDs.ACCOUNTS_MENU_SCROLL_ID}
      onBack={goBack}
      backButtonProps={{ testID: IDs.BACK_BUTTON }}
      headerEndAccessory={
        <ButtonIcon
          iconName="Scan"
          accessibilityLabel={strings('qr_scanner.title')}
          onPress={openScanner}
          twClassName="-mr-2"
          testID={IDs.SCAN_BUTTON}
        />
      }
      footer={
        <Button
          size={ButtonSize.Lg}
          variant="secondary"
          isFullWidth
          startIconName="Lock"
          onPress={askToLock}
          testID={IDs.LOCK}
        >
          {strings('drawer.lock')}
        </Button>
      }
    >
      <Text variant={TextVariant.PageHeading} accessibilityRole="header" twClassName="mb-4">
        {strings('controls.menu')}
      </Text>
      <View style={tw('mb-4 flex-row gap-3')}>
        {MENU_TILES.map((entry) => (
          <DestinationTile key={entry.testID} {...entry} />
        ))}
      </View>
      {groups.map((entries, index) => (
        <View key={entries[0]?.testID} style={tw(index > 0 && 'mt-2 border-t border-muted pt-2')}>
          {entries.map((entry) => (
            <DestinationRow key={entry.testID} {...entry} />
          ))}
        </View>
      ))}
    </Screen>
  );
}
