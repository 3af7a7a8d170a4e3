// Google gives the library behind its wallet to approved partners only: every other build leaves out what needs it.
const hasGoogleWallet = Boolean(process.env.GOOGLE_WALLET_SDK);

export default {
  dependencies: hasGoogleWallet ? {} : { '@expensify/react-native-wallet': { platforms: { android: null } } },
};
