/*
 * Tests the path from `withMessenger` to a working or withheld screen, against the real engine and
 * with only the logger's error method replaced. The `Contacts` screen reads on render and writes
 * on press, so it needs both address book actions.
 */
import { StrictMode } from 'react';
import { Text } from 'react-native';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { render } from 'vitest-browser-react';
import { defineAllowedRouteCapabilities, Engine, type RouteCapabilities, uiMessenger } from '~/core/Engine';
import { AppLogger } from '~/util/logger';
import { UIMessengerProvider, useMessenger, withMessenger } from './index';

const ALLOWED = defineAllowedRouteCapabilities({
  actions: ['AddressBookController:list', 'AddressBookController:set'],
});

function Contacts() {
  const messenger = useMessenger();
  return (
    <Text onPress={() => messenger.call('AddressBookController:set', '0x1', 'Ada', '0x1')}>
      {`contacts: ${messenger.call('AddressBookController:list').length}`}
    </Text>
  );
}

/**
 * `StrictMode` runs mount effects twice in development, which puts a delegation, a revocation and
 * a second delegation in the queue. The text "shown" sits beside the screen and appears even when
 * the screen does not.
 */
const show = (capabilities: RouteCapabilities) => {
  const Screen = withMessenger(Contacts, { capabilities });
  return (
    <StrictMode>
      <UIMessengerProvider value={uiMessenger}>
        <Text>shown</Text>
        <Screen route={{ name: 'Contacts' }} />
      </UIMessengerProvider>
    </StrictMode>
  );
};

beforeEach(() => {
  vi.spyOn(AppLogger, 'error').mockReturnValue();
  Engine.init('id');
});
afterEach(async () => {
  vi.restoreAllMocks();
  await Engine.destroyEngine();
});

it('gives a screen its declared capabilities, and revokes them with the screen', async () => {
  const revoke = vi.spyOn(uiMessenger, 'revoke');
  const screen = await render(show(ALLOWED));
  await screen.getByText('contacts: 0').click();
  expect(Engine.context.AddressBookController.list()).toHaveLength(1);
  await screen.unmount();
  // One revocation comes from the repeated effect of `StrictMode`, the other from the unmount.
  await vi.waitFor(() => expect(revoke).toHaveBeenCalledTimes(2));
  const { messenger } = revoke.mock.calls[1]![0];
  // The spy records the call when the revocation starts, so its effect has to be awaited
  // separately.
  await vi.waitFor(() => expect(() => messenger.call('AddressBookController:list')).toThrow('has not been registered'));
  expect(AppLogger.error).not.toHaveBeenCalled();
});

// The cast in the second case gets a misspelt action past the type check, so that the refusal
// happens at run time.
it.each([
  { name: 'a keyring', actions: ['KeyringController:withKeyring'] as const },
  { name: 'an action that nobody offers', actions: ['AddressBookController:lst' as 'AddressBookController:list'] },
])('does not render a screen that requests $name', async ({ actions }) => {
  const screen = await render(show({ actions }));
  // Wait for the logged error first: before it, the screen would be absent merely because the
  // delegation is still pending.
  await vi.waitFor(() => expect(AppLogger.error).toHaveBeenCalled());
  expect(screen.container.textContent).toBe('shown');
});
