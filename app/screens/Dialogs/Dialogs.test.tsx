import { Text } from '@nembra/design-system';
import { expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { AppProviders } from '~/AppProviders';
import { showAlert } from '~/actions/alert';
import { createModalConfirmationNavDetails } from '~/component-library/components/Modals/ModalConfirmation';
import { createModalMandatoryNavDetails } from '~/component-library/components/Modals/ModalMandatory';
import { useTooltipModal } from '~/component-library/hooks';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { NavigationRoot } from '~/navigation/NavigationRoot';
import { RootModalFlow } from '~/navigation/RootModalFlow';
import { RouteNames } from '~/navigation/routes';
import { createStore } from '~/store/createStore';
import { waitForNavigation } from '~/test/renderScreen';
import { showAlert as askQuestion } from '~/util/alert';
import { createStack } from '~/util/navigation/createStack';
import { transparentModalScreenOptions } from '~/util/navigation/nativeStackOptions';
import { navigateToSuccessErrorSheetPromise } from '~/util/navigation/successErrorSheet';
import { GlobalAlert } from '.';

function Page() {
  const { openTooltipModal } = useTooltipModal();
  return <Text onPress={() => openTooltipModal('Network fee', 'Goes to the network.')}>Explain</Text>;
}

const Screens = createStack({
  [RouteNames.WALLET_VIEW]: { getComponent: () => Page },
  [RouteNames.MODAL.ROOT_MODAL_FLOW]: { getComponent: () => RootModalFlow, options: transparentModalScreenOptions },
});

async function start() {
  const store = createStore({});
  await render(
    <AppProviders store={store}>
      <NavigationRoot>
        <Screens />
      </NavigationRoot>
      <GlobalAlert />
    </AppProviders>,
  );
  await expect.element(page.getByText('Explain')).toBeVisible();
  return { store, navigation: await waitForNavigation() };
}

const routeName = () => NavigationHolder.navigation?.getCurrentRoute()?.name;
async function pressTwice(name: string) {
  const button = page.getByRole('button', { name });
  await expect.element(button).toBeInViewport();
  const element = button.element() as HTMLElement;
  element.click();
  element.click();
}

it('keeps a sheet open until it is answered, and runs its action once before the promise resolves', async () => {
  const { navigation } = await start();
  const steps: string[] = [];
  const wait = navigateToSuccessErrorSheetPromise(navigation, {
    type: 'error',
    title: 'Your password has changed',
    primaryButtonLabel: 'Lock',
    isInteractable: false,
    closeOnPrimaryButtonPress: true,
    onPrimaryButtonPress: () => steps.push(`pressed on ${routeName()}`),
    onClose: () => steps.push('left'),
  });
  await expect.element(page.getByRole('dialog')).toBeInViewport();
  await userEvent.keyboard('{Escape}');
  await pressTwice('Lock');
  await wait;
  expect(steps).toEqual([`pressed on ${RouteNames.WALLET_VIEW}`]);
});

it('closes only the topmost layer on Escape, as a rejection', async () => {
  const { navigation } = await start();
  const [onConfirm, onCancel] = [vi.fn(), vi.fn()];
  await page.getByText('Explain').click();
  await expect.element(page.getByText('Goes to the network.')).toBeInViewport();
  navigation.navigate(...createModalConfirmationNavDetails({ title: 'Remove it?', onConfirm, onCancel }));
  await expect.element(page.getByRole('alertdialog')).toBeVisible();

  await userEvent.keyboard('{Escape}');
  await expect.poll(routeName).toBe(RouteNames.SHEET.TOOLTIP_MODAL);
  await page.getByRole('button', { name: 'Got it' }).click();
  await expect.poll(routeName).toBe(RouteNames.WALLET_VIEW);
  expect([onConfirm.mock.calls.length, onCancel.mock.calls.length]).toEqual([0, 1]);
});

it('treats a double press as one confirmation', async () => {
  const { navigation } = await start();
  const onConfirm = vi.fn();
  navigation.navigate(...createModalConfirmationNavDetails({ title: 'Remove it?', isDanger: true, onConfirm }));
  await expect.element(page.getByTestId('modal-confirmation-danger-button')).toBeVisible();
  await pressTwice('Confirm');
  expect(onConfirm).toHaveBeenCalledOnce();
});

it('lets a mandatory text be accepted only after it is read and ticked, and not be closed before', async () => {
  const { navigation } = await start();
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const [onAccept, onRender] = [vi.fn(), vi.fn()];
  const body = { source: 'WebView', uri: 'https://terms.example/' } as const;
  const words = { headerTitle: 'Terms', checkboxText: 'I agree', buttonText: 'Accept' };
  navigation.navigate(...createModalMandatoryNavDetails({ ...words, body, onAccept, onRender }));
  const accept = page.getByRole('button', { name: 'Accept' });
  const tick = page.getByRole('checkbox', { name: 'I agree' });
  await tick.click();
  await expect.element(accept).toBeDisabled();
  await tick.click();
  await page.getByRole('button', { name: 'Open the text' }).click();
  expect(open.mock.calls[0]?.[0]).toBe(body.uri);
  await expect.element(accept).toBeDisabled();
  history.back();
  await tick.click();
  expect(routeName()).toBe(RouteNames.MODAL.MODAL_MANDATORY);

  await pressTwice('Accept');
  await expect.poll(routeName).toBe(RouteNames.WALLET_VIEW);
  expect([onAccept.mock.calls.length, onRender.mock.calls.length]).toEqual([1, 1]);
});

it('hides an alert after its time, and one without a time only when the user closes it', async () => {
  const { store } = await start();
  const show = (msg: string, autodismiss: number | null) =>
    store.dispatch(showAlert({ isVisible: true, autodismiss, content: 'storage-full-alert', data: { msg } }));
  show('Soon gone', 30);
  await expect.poll(() => store.getState().alert.isVisible).toBe(false);

  show('Your phone is full', null);
  await page.getByRole('alert').getByRole('button', { name: 'Close' }).click();
  await expect.element(page.getByText('Your phone is full')).not.toBeInTheDocument();
});

it('shows all of a question with doubled text on a small phone', async () => {
  document.documentElement.style.fontSize = '32px';
  await page.viewport(360, 640);
  await start();
  const message = strings('pay.left_checkout.description', { provider: 'Transak' });
  const buttons = [strings('pay.left_checkout.wait'), strings('pay.left_checkout.pay')].map((text) => ({ text }));
  askQuestion({ title: strings('pay.left_checkout.title'), message, buttons });
  await expect.element(page.getByText(message)).toBeInViewport({ ratio: 1 });
});
