import { buildSettings } from '~/platform/build-settings';
import { whilePhoneAsks } from '~/platform/phone-question';
import { simulatedPhone } from '~/platform/simulated-phone';
import { PushSocket } from './PushSocket.web';
import { showPush } from './showPush.web';
import type { PermissionState, PhoneChannel, PhoneNotifications } from './types';

export type * from './types';

const channels = new Map<string, PhoneChannel>();
const listeners = new Set<(data: unknown) => boolean>();

const socket = new PushSocket({
  url: buildSettings.pushUrl,
  onPush(data) {
    const { appPhase, notificationPermission, blockedChannels } = simulatedPhone.settings;
    const answers = appPhase === 'active' ? [...listeners].map((listener) => listener(data)) : [];
    const isAllowed = notificationPermission === 'authorized' && !blockedChannels.includes(data.channelId ?? '');
    if (isAllowed && answers.every(Boolean)) showPush(data);
  },
});

/** In the browser, pushes arrive from the local back ends by WebSocket, and are shown above the page. */
export const phoneNotifications: PhoneNotifications = {
  readPermission: async () => readPermission(),
  requestPermission: () =>
    whilePhoneAsks(async () => {
      if (readPermission().canAsk) {
        const { allowsNotifications } = simulatedPhone.settings;
        simulatedPhone.set({ notificationPermission: allowsNotifications ? 'authorized' : 'denied' });
      }
      return readPermission();
    }),
  async listChannels() {
    const { blockedChannels } = simulatedPhone.settings;
    return [...channels.values()].map(({ id }) => ({ id, blocked: blockedChannels.includes(id) }));
  },
  createChannel: async ({ id }) => void channels.set(id, { id }),
  openSettings: async () => simulatedPhone.set({ appPhase: 'background' }),
  setBadgeCount: async (badgeCount) => simulatedPhone.set({ badgeCount }),

  async getPushToken() {
    const { isOnline, pushToken } = simulatedPhone.settings;
    if (!isOnline) throw new Error('The push service cannot be reached');
    if (!pushToken) simulatedPhone.set({ pushToken: crypto.randomUUID() });
    socket.follow();
    return simulatedPhone.settings.pushToken;
  },
  async deletePushToken() {
    if (!simulatedPhone.settings.isOnline) throw new Error('The push service cannot be reached');
    simulatedPhone.set({ pushToken: '' });
  },
  onPushTokenChange(listener) {
    let last = simulatedPhone.settings.pushToken;
    return simulatedPhone.onChange(() => {
      const { pushToken } = simulatedPhone.settings;
      if (pushToken && last && pushToken !== last) listener(pushToken);
      last = pushToken;
    });
  },
  onPush(listener) {
    listeners.add(listener);
    socket.follow();
    return () => listeners.delete(listener);
  },
  onPress: (listener) => simulatedPhone.onPushPress(({ data }) => listener(data)),
};

function readPermission(): PermissionState {
  const { notificationPermission: status } = simulatedPhone.settings;
  return { status, canAsk: status === 'not-determined' };
}
