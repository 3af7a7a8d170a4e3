/** The native provider's key for this wallet. Its stand-in refuses any other. */
export const TRANSAK_API_KEY = 'local-transak-key';

export const rampsFlags = {
  depositConfig: {
    active: true,
    minimumVersion: '1.0.0',
    providerApiKey: TRANSAK_API_KEY,
    providerFrontendAuth: null,
    entrypoints: { walletActions: true },
    features: {},
  },
  moneyHeadlessAllProviders: { enabled: true, featureVersion: '1' },
  rampsTransakWidgetUrlProxy: { enabled: true, minimumVersion: '1.0.0' },
};

export const rampsFlagScenarios = {
  'native-provider-only': {
    moneyHeadlessAllProviders: false,
    rampsTransakWidgetUrlProxy: { enabled: false, minimumVersion: '1.0.0' },
  },
  'ramps-disrupted': { rampsServiceDisruptionModal: { regions: ['us'], minimumVersion: '1.0.0' } },
};
