import type { PhoneSettings, SimulatedPhone } from './types';

export { diskFolder } from './diskFolder.web';
export type { PhoneSettings } from './types';

const SAVED_AS = 'simulated-phone';

const DEFAULTS: PhoneSettings = {
  biometricKinds: ['fingerprint'],
  isBiometricsEnrolled: true,
  isPasscodeSet: true,
  owner: 'accepts',
  cameraAccess: 'absent',
  codeInSight: '',
  isBluetoothOn: true,
  mayUseBluetooth: true,
  isOnline: true,
  appPhase: 'active',
  clipboard: '',
  secureStorageError: undefined,
  isFileStorageFailing: false,
  screenCaptureForbiddenBy: [],
  mayRotate: false,
};

let settings = load();
const changeListeners = new Set<() => void>();
const linkListeners = new Set<(url: string) => void>();

export const simulatedPhone: SimulatedPhone = {
  get settings() {
    return settings;
  },
  set(changes) {
    settings = { ...settings, ...changes };
    globalThis.sessionStorage?.setItem(SAVED_AS, JSON.stringify(settings));
    for (const listener of changeListeners) listener();
  },
  restoreDefaults() {
    this.set(DEFAULTS);
  },
  openLink(url) {
    for (const listener of linkListeners) listener(url);
  },
  onChange: (listener) => add(changeListeners, listener),
  onLink: (listener) => add(linkListeners, listener),
  askOwner({ biometrics, passcode }) {
    const { biometricKinds, isBiometricsEnrolled, isPasscodeSet, owner } = settings;
    const canAnswer = (biometrics && isBiometricsEnrolled && biometricKinds.length > 0) || (passcode && isPasscodeSet);
    if (!canAnswer) return 'unavailable';
    return ({ accepts: 'accepted', refuses: 'refused', cancels: 'cancelled' } as const)[owner];
  },
};

// Drivers steer the phone from outside the page.
Object.assign(globalThis, { __phone: simulatedPhone });

function load(): PhoneSettings {
  const saved = JSON.parse(globalThis.sessionStorage?.getItem(SAVED_AS) ?? '{}');
  // A started app is in front and has not yet forbidden anything.
  return { ...DEFAULTS, ...saved, appPhase: 'active', screenCaptureForbiddenBy: [], mayRotate: false };
}

function add<T>(listeners: Set<T>, listener: T): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
