/*
 * Keeps the state of a simulated phone in one settings object and tells listeners about changes,
 * opened links and pressed notifications. Every change after loading goes through `set`, which
 * replaces the object, saves it for the next page load and then calls the change listeners.
 */
import type { PhoneSettings, ShownPush, SimulatedPhone } from './types';

export { diskFolder } from './diskFolder.web';
export type { PhoneSettings, ShownPush } from './types';

const SAVED_AS = 'simulated-phone';

/**
 * Also fills in what the saved state lacks: JSON leaves out `secureStorageError` while it is
 * undefined, for example.
 */
const DEFAULTS: PhoneSettings = {
  biometricKinds: ['fingerprint'],
  isBiometricsEnrolled: true,
  isPasscodeSet: true,
  owner: 'accepts',
  cameraAccess: 'absent',
  codeInSight: '',
  googleAccount: '',
  hasWallet: true,
  walletCards: [],
  isBluetoothOn: true,
  mayUseBluetooth: true,
  isOnline: true,
  system: { name: 'Web', version: '' },
  appPhase: 'active',
  clipboard: '',
  isClipboardSecret: false,
  secureStorageError: undefined,
  isFileStorageFailing: false,
  screenCaptureForbiddenBy: [],
  mayRotate: false,
  notificationPermission: 'not-determined',
  allowsNotifications: true,
  blockedChannels: [],
  badgeCount: 0,
  pushToken: '',
  shownPushes: [],
};

let settings = load();
const changeListeners = new Set<() => void>();
const linkListeners = new Set<(url: string) => void>();
const pressListeners = new Set<(push: ShownPush) => void>();
/**
 * The latest press that happened while nobody listened. It is kept in memory only, so a reload
 * loses it.
 */
let unheardPress: ShownPush | undefined;

export const simulatedPhone: SimulatedPhone = {
  get settings() {
    return settings;
  },
  set(changes) {
    // Creates a new object, so settings that were read earlier do not change. It is in place
    // before the listeners run, since they get no arguments and have to read the new state
    // themselves.
    settings = { ...settings, ...changes };
    globalThis.sessionStorage?.setItem(SAVED_AS, JSON.stringify(settings));
    for (const listener of changeListeners) listener();
  },
  restoreDefaults() {
    unheardPress = undefined;
    // `DEFAULTS` names every setting, so the merge leaves no earlier value. Listeners stay
    // subscribed and are told of the change.
    this.set(DEFAULTS);
  },
  openLink(url) {
    for (const listener of linkListeners) listener(url);
  },
  onChange: (listener) => add(changeListeners, listener),
  onLink: (listener) => add(linkListeners, listener),
  pressPush(id) {
    const pressed = settings.shownPushes.find((push) => push.id === id);
    if (!pressed) return;
    // Update the state first, so that press listeners find the app active and the notification
    // gone from the tray.
    this.set({ appPhase: 'active', shownPushes: settings.shownPushes.filter((push) => push !== pressed) });
    if (pressListeners.size === 0) unheardPress = pressed;
    for (const listener of pressListeners) listener(pressed);
  },
  onPushPress(listener) {
    // Hands over the waiting press before subscribing, then forgets it, so only the first listener
    // to arrive receives it.
    if (unheardPress) listener(unheardPress);
    unheardPress = undefined;
    return add(pressListeners, listener);
  },
  askOwner({ biometrics, passcode }) {
    const { biometricKinds, isBiometricsEnrolled, isPasscodeSet, owner } = settings;
    // One usable way is enough: without an enrolled fingerprint, the prompt still appears if the
    // passcode is both allowed and set. Only then does `owner` decide the outcome.
    const canAnswer = (biometrics && isBiometricsEnrolled && biometricKinds.length > 0) || (passcode && isPasscodeSet);
    if (!canAnswer) return 'unavailable';
    return ({ accepts: 'accepted', refuses: 'refused', cancels: 'cancelled' } as const)[owner];
  },
};

// Test drivers control the simulated phone from outside the page.
Object.assign(globalThis, { __phone: simulatedPhone });

function load(): PhoneSettings {
  const saved = JSON.parse(globalThis.sessionStorage?.getItem(SAVED_AS) ?? '{}');
  // After a start, the app is in the foreground and has not forbidden screenshots yet.
  return { ...DEFAULTS, ...saved, appPhase: 'active', screenCaptureForbiddenBy: [], mayRotate: false };
}

/**
 * A set holds the same function once, even if it is added twice, and the first unsubscribe then
 * removes it.
 */
function add<T>(listeners: Set<T>, listener: T): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
