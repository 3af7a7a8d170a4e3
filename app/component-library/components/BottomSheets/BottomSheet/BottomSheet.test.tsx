import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { renderScreen } from '~/test/renderScreen';
import { BottomSheetFooter } from '../BottomSheetFooter';
import { TitledSheet } from '../TitledSheet';
import { BottomSheet, type BottomSheetRef } from '.';

const onClose = vi.fn();
const followUp = vi.fn();

function Sheet({ shouldNavigateBack }: { shouldNavigateBack?: boolean }) {
  const sheet = useRef<BottomSheetRef>(null);
  const close = () => sheet.current?.onCloseBottomSheet(followUp);
  return (
    <BottomSheet ref={sheet} onClose={onClose} shouldNavigateBack={shouldNavigateBack}>
      <BottomSheetFooter
        buttonPropsArray={[
          { variant: 'Secondary', label: 'Cancel', onPress: () => sheet.current?.onCloseBottomSheet() },
          { variant: 'Primary', label: 'Done', onPress: close },
        ]}
      />
    </BottomSheet>
  );
}

async function openSheet(component = Sheet as () => React.JSX.Element) {
  onClose.mockClear();
  followUp.mockClear();
  const screen = await renderScreen(component, { name: RouteNames.SHEET.TOOLTIP_MODAL });
  await expect.element(page.getByRole('dialog')).toBeInViewport();
  const navigation = NavigationHolder.navigation!;
  const sheetRoute = { name: RouteNames.SHEET.TOOLTIP_MODAL } as const;
  navigation.reset({ index: 2, routes: [{ name: 'WalletView' }, { name: 'Asset' }, sheetRoute] });
  await expect.element(page.getByRole('dialog')).toBeInViewport();
  return { screen, navigation };
}

it('leaves its screen once, even if it is closed twice, and then runs the callback', async () => {
  const { screen } = await openSheet();
  const done = page.getByTestId('bottomsheetfooter-button-subsequent').element() as HTMLElement;
  done.click();
  (page.getByTestId('bottomsheetfooter-button').element() as HTMLElement).click();
  await expect.poll(() => followUp.mock.calls.length).toBe(1);
  expect(onClose.mock.calls).toEqual([[true]]);
  expect(screen.getRoute()?.name).toBe('Asset');
});

function Titled() {
  return <TitledSheet title="Titled" goBack={useNavigation().goBack} onClose={onClose} />;
}

it.each([
  { Component: Sheet, button: 'Cancel' },
  { Component: Titled, button: 'Close' },
])('does not close a screen that was opened above it, and is gone after that one', async ({ Component, button }) => {
  const { screen, navigation } = await openSheet(() => <Component />);
  const close = page.getByRole('button', { name: button }).element() as HTMLElement;
  navigation.navigate('Home');
  close.click();
  await expect.poll(() => onClose.mock.calls).toEqual([[false]]);
  expect(screen.getRoute()?.name).toBe('Home');
  navigation.goBack();
  await expect.poll(() => screen.getRoute()?.name).toBe('Asset');
});

it('stays on the screen in which it is embedded', async () => {
  const { screen } = await openSheet(() => <Sheet shouldNavigateBack={false} />);
  (page.getByTestId('bottomsheetfooter-button').element() as HTMLElement).click();
  await expect.poll(() => onClose.mock.calls).toEqual([[false]]);
  expect(screen.getRoute()?.name).toBe(RouteNames.SHEET.TOOLTIP_MODAL);
});
