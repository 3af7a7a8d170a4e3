/**
 * The names of all screens and stacks. In most groups one entry (ROOT, ID, HOME or DEFAULT) is the group's own stack and
 * the others are screens inside it, opened with a nested target. Every name differs from every other: the whole app is
 * one tree, and what is on top is told by its name.
 */
export const RouteNames = {
  ACCOUNTS_MENU: 'AccountsMenu',
  ACTIVITY_DETAILS: 'ActivityDetails',
  CONFIRMATION_PAY_WITH_BOTTOM_SHEET: 'ConfirmationPayWithBottomSheet',
  CONFIRMATION_REQUEST_MODAL: 'ConfirmationRequestModal',
  CONFIRMATION_SWITCH_ACCOUNT_TYPE: 'ConfirmationSwitchAccountType',
  CREATE_PRICE_ALERT: 'CreatePriceAlert',
  HOME_TABS: 'HomeTabs',
  LOCK_SCREEN: 'LockScreen',
  MAIN_FLOW: 'MainFlow',
  MANAGE_PRICE_ALERTS: 'ManagePriceAlerts',
  QR_TAB_SWITCHER: 'QrTabSwitcher',
  REWARDS_CAMPAIGNS_VIEW: 'RewardsCampaignsView',
  REWARDS_CAMPAIGN_TOUR_STEP: 'RewardsCampaignTourStep',
  REWARDS_DASHBOARD: 'RewardsDashboard',
  REWARDS_MONEY_ACCOUNT_SWEEPSTAKES_CAMPAIGN_DETAILS_VIEW: 'RewardsMoneyAccountSweepstakesCampaignDetailsView',
  REWARDS_MONEY_ACCOUNT_SWEEPSTAKES_CAMPAIGN_WINNING_VIEW: 'RewardsMoneyAccountSweepstakesCampaignWinningView',
  REWARDS_ONBOARDING_FLOW: 'RewardsOnboardingFlow',
  REWARDS_ONBOARDING_INTRO: 'RewardsOnboardingIntro',
  REWARDS_ONDO_CAMPAIGN_DETAILS_VIEW: 'RewardsOndoCampaignDetailsView',
  REWARDS_ONDO_CAMPAIGN_WINNING_VIEW: 'RewardsOndoCampaignWinningView',
  REWARDS_PERPS_TRADING_CAMPAIGN_DETAILS_VIEW: 'RewardsPerpsTradingCampaignDetailsView',
  REWARDS_PERPS_TRADING_CAMPAIGN_WINNING_VIEW: 'RewardsPerpsTradingCampaignWinningView',
  REWARDS_PREDICT_THE_PITCH_CAMPAIGN_DETAILS_VIEW: 'RewardsPredictThePitchCampaignDetailsView',
  REWARDS_PREDICT_THE_PITCH_CAMPAIGN_WINNING_VIEW: 'RewardsPredictThePitchCampaignWinningView',
  REWARDS_SEASON_ONE_CAMPAIGN_DETAILS_VIEW: 'RewardsSeasonOneCampaignDetailsView',
  REWARDS_VIEW: 'RewardsView',
  SECURITY_TRUST: 'SecurityTrust',
  SETTINGS_VIEW: 'SettingsView',
  TRANSACTIONS_VIEW: 'TransactionsView',
  TRANSACTION_DETAILS: 'TransactionDetails',
  TRENDING_FEED: 'TrendingFeed',
  TRENDING_VIEW: 'TrendingView',
  VORN_SWAP: 'VornSwap',
  VORN_WALLET_REGISTRATION: 'VornWalletRegistration',
  WALLET_VIEW: 'WalletView',
  WHATS_HAPPENING_DETAIL: 'WhatsHappeningDetail',
  AGENTIC_CLI_APPROVAL: {
    CONFIRM: 'AgenticCliApprovalConfirm',
  },
  BRIDGE: {
    ROOT: 'BridgeRoot',
    BRIDGE_VIEW: 'BridgeView',
    BATCH_SELL_REVIEW: 'BridgeBatchSellReview',
    BRIDGE_TRANSACTION_DETAILS: 'BridgeTransactionDetails',
    MODALS: {
      ROOT: 'BridgeModals',
      BATCH_SELL_DEFAULT_SLIPPAGE_MODAL: 'BridgeBatchSellDefaultSlippageModal',
      HIGH_RATE_ALERT_MODAL: 'BridgeHighRateAlertModal',
      MISSING_PRICE_MODAL: 'BridgeMissingPriceModal',
      POST_TRADE_MODAL: 'BridgePostTradeModal',
      PRICE_IMPACT_MODAL: 'BridgePriceImpactModal',
      TOKEN_WARNING_MODAL: 'BridgeTokenWarningModal',
      TRANSACTION_DETAILS_BLOCK_EXPLORER: 'BridgeTransactionDetailsBlockExplorerModal',
    },
  },
  BROWSER: {
    HOME: 'BrowserHome',
    VIEW: 'BrowserView',
    ASSET_LOADER: 'BrowserAssetLoader',
    ASSET_VIEW: 'BrowserAssetView',
  },
  CARD: {
    ROOT: 'CardRoot',
    HOME: 'CardHome',
    AUTHENTICATION: 'CardAuthentication',
    CASHBACK: 'CardCashback',
    CREDIT_REDEEM: 'CardCreditRedeem',
    SPENDING_LIMIT: 'CardSpendingLimit',
    MODALS: {
      ID: 'CardModalsId',
      CONFIRM_MODAL: 'CardConfirmModal',
    },
    ONBOARDING: {
      ROOT: 'CardOnboardingRoot',
      SIGN_UP: 'CardOnboardingSignUp',
      SET_PHONE_NUMBER: 'CardOnboardingSetPhoneNumber',
      CONFIRM_PHONE_NUMBER: 'CardOnboardingConfirmPhoneNumber',
      VERIFY_IDENTITY: 'CardOnboardingVerifyIdentity',
      VERIFYING_VERIFF_KYC: 'CardOnboardingVerifyingVeriffKyc',
      PHYSICAL_ADDRESS: 'CardOnboardingPhysicalAddress',
    },
  },
  DEPOSIT: {
    ORDER_DETAILS: 'DepositOrderDetails',
  },
  EARN: {
    ROOT: 'EarnRoot',
    LENDING_WITHDRAWAL_CONFIRMATION: 'EarnLendingWithdrawalConfirmation',
  },
  FULL_SCREEN_CONFIRMATIONS: {
    REDESIGNED_CONFIRMATIONS: 'FullScreenConfirmationsRedesignedConfirmations',
    NO_HEADER: 'FullScreenConfirmationsNoHeader',
  },
  HW: {
    CONNECT_LEDGER: 'HwConnectLedger',
    CONNECT_QR_DEVICE: 'HwConnectQrDevice',
    LEDGER_CONNECT: 'HwLedgerConnect',
    SELECT_DEVICE: 'HwSelectDevice',
  },
  MODAL: {
    ROOT_MODAL_FLOW: 'RootModalFlow',
    DEEP_LINK_MODAL: 'ModalDeepLinkModal',
    DELETE_WALLET: 'ModalDeleteWallet',
    FUND_ACTION_MENU: 'ModalFundActionMenu',
    MAX_BROWSER_TABS_MODAL: 'ModalMaxBrowserTabsModal',
    MODAL_CONFIRMATION: 'ModalConfirmation',
    MODAL_MANDATORY: 'ModalMandatory',
    MULTI_RPC_MIGRATION_MODAL: 'ModalMultiRpcMigration',
    PNA25_NOTICE_BOTTOM_SHEET: 'ModalPna25NoticeBottomSheet',
    REWARDS_BOTTOM_SHEET_MODAL: 'ModalRewardsBottomSheetModal',
    REWARDS_CLAIM_BOTTOM_SHEET_MODAL: 'ModalRewardsClaimBottomSheetModal',
    REWARDS_END_OF_SEASON_CLAIM_BOTTOM_SHEET: 'ModalRewardsEndOfSeasonClaimBottomSheet',
    REWARDS_SELECT_SHEET: 'ModalRewardsSelectSheet',
    SECURITY_BADGE_BOTTOM_SHEET: 'ModalSecurityBadgeBottomSheet',
  },
  MONEY: {
    ROOT: 'MoneyRoot',
    HOME: 'MoneyHome',
    ACTIVITY: 'MoneyActivity',
    HOW_IT_WORKS: 'MoneyHowItWorks',
    ONBOARDING: 'MoneyOnboarding',
    FIRST_TIME_DEPOSIT: 'MoneyFirstTimeDeposit',
    TRANSACTION_DETAILS: 'MoneyTransactionDetails',
    CARD_TRANSACTION_DETAILS: 'MoneyCardTransactionDetails',
    MODALS: {
      ROOT: 'MoneyModals',
      EARN_CRYPTO_INFO_SHEET: 'MoneyEarnCryptoInfoSheet',
    },
  },
  MOXELS: {
    MOXELS_SETTINGS_LIST: 'MoxelsSettingsList',
    MOXEL_SETTINGS: 'MoxelsMoxelSettings',
  },
  MULTICHAIN_ACCOUNTS: {
    ACCOUNT_DETAILS: 'MultichainAccountsAccountDetails',
    ACCOUNT_GROUP_DETAILS: 'MultichainAccountsAccountGroupDetails',
    ACCOUNT_SELECTOR: 'MultichainAccountsAccountSelector',
    ADDRESS_LIST: 'MultichainAccountsAddressList',
    DELETE_ACCOUNT: 'MultichainAccountsDeleteAccount',
    DELETE_WALLET: 'MultichainAccountsDeleteWallet',
    EDIT_ACCOUNT_NAME: 'MultichainAccountsEditAccountName',
    INTRO: 'MultichainAccountsIntro',
    PRIVATE_KEY_LIST: 'MultichainAccountsPrivateKeyList',
    SHARE_ADDRESS_QR: 'MultichainAccountsShareAddressQr',
    WALLET_DETAILS: 'MultichainAccountsWalletDetails',
  },
  MULTI_SRP: {
    IMPORT: 'MultiSrpImport',
  },
  NOTIFICATIONS: {
    VIEW: 'NotificationsView',
    DETAILS: 'NotificationsDetails',
  },
  ONBOARDING: {
    ROOT_NAV: 'OnboardingRootNav',
    NAV: 'OnboardingNav',
    ONBOARDING: 'Onboarding',
    HOME_NAV: 'OnboardingHomeNav',
    LOGIN: 'OnboardingLogin',
    REHYDRATE: 'OnboardingRehydrate',
    ONBOARDING_OAUTH_REHYDRATE: 'OnboardingOauthRehydrate',
    IMPORT_FROM_SECRET_RECOVERY_PHRASE: 'OnboardingImportFromSecretRecoveryPhrase',
    INTEREST_QUESTIONNAIRE: 'OnboardingInterestQuestionnaire',
    SUCCESS_FLOW: 'OnboardingSuccessFlow',
    SUCCESS: 'OnboardingSuccess',
    DEFAULT_SETTINGS: 'OnboardingDefaultSettings',
    WALLET_CREATION_ERROR: 'OnboardingWalletCreationError',
  },
  PERPS: {
    ROOT: 'PerpsRoot',
    MARKET_LIST: 'PerpsMarketList',
    MARKET_DETAILS: 'PerpsMarketDetails',
    TUTORIAL: 'PerpsTutorial',
    HIP3_DEBUG: 'PerpsHip3Debug',
    ORDER_TRANSACTION: 'PerpsOrderTransaction',
    POSITION_TRANSACTION: 'PerpsPositionTransaction',
    FUNDING_TRANSACTION: 'PerpsFundingTransaction',
    MODALS: {
      ROOT: 'PerpsModals',
      TOOLTIP: 'PerpsTooltipModal',
      MODE_SELECTION: 'PerpsModeSelectionModal',
      CROSS_MARGIN_WARNING: 'PerpsCrossMarginWarningModal',
    },
  },
  PREDICT: {
    ROOT: 'PredictRoot',
    FEED: 'PredictFeed',
    MARKET_LIST: 'PredictMarketList',
    MARKET_DETAILS: 'PredictMarketDetails',
    ACTIVITY_DETAIL: 'PredictActivityDetail',
    MODALS: {
      ROOT: 'PredictModals',
      BUY_PREVIEW: 'PredictBuyPreviewModal',
      SELL_PREVIEW: 'PredictSellPreviewModal',
      UNAVAILABLE: 'PredictUnavailableModal',
      ADD_FUNDS_SHEET: 'PredictAddFundsSheet',
    },
  },
  RAMP: {
    BUY: 'RampBuy',
    SELL: 'RampSell',
    ID: 'RampId',
    GET_STARTED: 'RampGetStarted',
    BUILD_QUOTE: 'RampBuildQuote',
    AMOUNT_INPUT: 'RampAmountInput',
    ENTER_ADDRESS: 'RampEnterAddress',
    TOKEN_SELECTION: 'RampTokenSelection',
    TOKEN_SELECTION_ROOT: 'RampTokenSelectionRoot',
    HEADLESS_HOST: 'RampHeadlessHost',
    ORDER_DETAILS: 'RampOrderDetails',
    RAMPS_ORDER_DETAILS: 'RampsOrderDetails',
    BANK_DETAILS_STANDALONE: 'RampBankDetailsStandalone',
    SEND_TRANSACTION: 'RampSendTransaction',
    MODALS: {
      ID: 'RampModalsId',
      PROVIDER_SELECTION: 'RampProviderSelectionModal',
    },
  },
  SDK: {
    RETURN_TO_DAPP_NOTIFICATION: 'SdkReturnToDappNotification',
  },
  SEND: {
    DEFAULT: 'SendDefault',
    ASSET: 'SendAsset',
    AMOUNT: 'SendAmount',
    RECIPIENT: 'SendRecipient',
  },
  SEND_FLOW: {
    SEND_TO: 'SendFlowSendTo',
  },
  SETTINGS: {
    ROOT: 'SettingsRoot',
    COMPONENT_GALLERY: 'SettingsComponentGallery',
    SECURITY_SETTINGS: 'SettingsSecuritySettings',
    REVEAL_PRIVATE_CREDENTIAL: 'SettingsRevealPrivateCredential',
    NOTIFICATIONS: 'SettingsNotifications',
    NOTIFICATION_SETTINGS_SECTION: 'SettingsNotificationSettingsSection',
    GENERAL_SETTINGS: 'SettingsGeneralSettings',
    NETWORKS_MANAGEMENT: 'SettingsNetworksManagement',
    CONTACTS: 'SettingsContacts',
    CONTACT_FORM: 'ContactForm',
  },
  SHEET: {
    ACCOUNT_CONNECT: 'SheetAccountConnect',
    ACCOUNT_PERMISSIONS: 'SheetAccountPermissions',
    ACTIVITY_NETWORK_FILTER: 'SheetActivityNetworkFilter',
    ACTIVITY_TYPE_FILTER: 'SheetActivityTypeFilter',
    ADD_DEVICE_VERIFICATION_CODE: 'SheetAddDeviceVerificationCode',
    BASIC_FUNCTIONALITY: 'SheetBasicFunctionality',
    CANCEL_SPEEDUP: 'SheetCancelSpeedup',
    CONFIRM_TURN_ON_BACKUP_AND_SYNC: 'SheetConfirmTurnOnBackupAndSync',
    CONNECTION_DETAILS: 'SheetConnectionDetails',
    DATA_COLLECTION: 'SheetDataCollection',
    MULTICHAIN_TRANSACTION_DETAILS: 'SheetMultichainTransactionDetails',
    NETWORK_MANAGER: 'SheetNetworkManager',
    NETWORK_SELECTOR: 'SheetNetworkSelector',
    ONBOARDING_SHEET: 'SheetOnboardingSheet',
    REVOKE_ALL_ACCOUNT_PERMISSIONS: 'SheetRevokeAllAccountPermissions',
    SDK_CONNECT_V2_OTP: 'SheetSdkConnectV2Otp',
    SDK_DISCONNECT: 'SheetSdkDisconnect',
    SDK_FEEDBACK: 'SheetSdkFeedback',
    SDK_LOADING: 'SheetSdkLoading',
    SEEDPHRASE_MODAL: 'SheetSeedphraseModal',
    SHOW_IPFS: 'SheetShowIpfs',
    SHOW_NFT_DISPLAY_MEDIA: 'SheetShowNftDisplayMedia',
    SKIP_ACCOUNT_SECURITY_MODAL: 'SheetSkipAccountSecurityModal',
    SUCCESS_ERROR_SHEET: 'SheetSuccessErrorSheet',
    TOOLTIP_MODAL: 'SheetTooltipModal',
    TRANSACTION_DETAILS: 'SheetTransactionDetails',
    UNSUPPORTED_REGION_MODAL: 'SheetUnsupportedRegionModal',
  },
  SOCIAL_LEADERBOARD: {
    VIEW: 'SocialLeaderboardView',
    ONBOARDING: 'SocialLeaderboardOnboarding',
  },
  STAKING: {
    STAKE: 'StakingStake',
    MODALS: {
      GAS_IMPACT: 'StakingGasImpactModal',
      EARN_TOKEN_LIST: 'StakingEarnTokenListModal',
    },
  },
  VAULT_RECOVERY: {
    ROOT: 'VaultRecoveryRoot',
    MIGRATION_ERROR: 'VaultRecoveryMigrationError',
    RESTORE_WALLET: 'VaultRecoveryRestoreWallet',
    WALLET_RESTORED: 'VaultRecoveryWalletRestored',
    WALLET_RESET_NEEDED: 'VaultRecoveryWalletResetNeeded',
  },
  WALLET: {
    HOME: 'WalletHome',
    TAB_STACK_FLOW: 'WalletTabStackFlow',
    TOKENS_FULL_VIEW: 'WalletTokensFullView',
    NFTS_FULL_VIEW: 'WalletNftsFullView',
    CASH_TOKENS_FULL_VIEW: 'WalletCashTokensFullView',
    TRENDING_TOKENS_FULL_VIEW: 'WalletTrendingTokensFullView',
  },
  WEBVIEW: {
    MAIN: 'Webview',
    SIMPLE: 'SimpleWebview',
  },
} as const;

/** Names that stand for themselves, without an entry in the table. */
export const LITERAL_ROUTE_NAMES = [
  'AccountAlreadyExists',
  'AccountBackupStep1',
  'AccountBackupStep1B',
  'AccountNotFound',
  'AddAsset',
  'AddBookmark',
  'AddBookmarkView',
  'AddNetwork',
  'AdvancedSettings',
  'Asset',
  'AssetHideConfirmation',
  'AssetStackFlow',
  'ChoosePassword',
  'ConfirmAddAsset',
  'ConnectQRHardware',
  'Home',
  'ImportPrivateKey',
  'ImportPrivateKeySuccess',
  'ImportPrivateKeyView',
  'ManualBackupStep1',
  'ManualBackupStep2',
  'ManualBackupStep3',
  'OfflineMode',
  'OfflineModeView',
  'OptinMetrics',
  'ReviewModal',
  'SetPasswordFlow',
  'SmartAccountDetails',
  'StakeModals',
  'StakeScreens',
  ' ',
] as const;

/**
 * Collects the strings of a nested table into one union. A string is returned as it is; a group is
 * mapped key by key and then indexed with its own keys, which drops the keys and keeps the values.
 * For { ROOT: 'BridgeRoot', MODALS: { ROOT: 'BridgeModals' } } the result is 'BridgeRoot' |
 * 'BridgeModals'. This needs the `as const` of the table: with plain `string` values the union
 * would be `string` and accept every name.
 */
type ValuesOf<Group> = Group extends string ? Group : { [Key in keyof Group]: ValuesOf<Group[Key]> }[keyof Group];

/**
 * A new screen needs an entry in one of the two lists before it can be navigated to without a
 * cast. Groups are not names: `RouteNames.BRIDGE` is an object, `RouteNames.BRIDGE.ROOT` is a
 * route.
 */
export type RouteName = ValuesOf<typeof RouteNames> | (typeof LITERAL_ROUTE_NAMES)[number];

/** Opens a screen inside the stack of the route it is given to. */
export type NestedTarget<Screen extends RouteName = RouteName> = {
  /**
   * Builds one object type for each name and joins them, which ties `params` to its `screen`:
   * 'SheetCancelSpeedup' goes with { transactionId, isCancel } and not with the parameters of
   * another route. A single object with two unions would allow such mixtures. `params` is optional
   * even where the route requires some. With `initial: false`, React Navigation puts the first
   * screen of a newly mounted stack below the target.
   */
  [Name in Screen]: { screen: Name; params?: RouteParams[Name]; initial?: boolean };
}[Screen];

/** What the scanner has recognised in a code. Empty for a text that means nothing to it. */
export type ScannedData = {
  /**
   * Reaches the opener as an argument of `onScanSuccess`, as does the private key below, and so
   * needs no place in the route parameters.
   */
  seed?: string;
  private_key?: string;
  target_address?: string;
  /** The network that a payment link names, in hex. */
  chain_id?: `0x${string}`;
  walletConnectURI?: string;
  /**
   * The only action the type knows. It is absent for a code that asks for none, so a reader has to
   * handle undefined.
   */
  action?: 'send-eth';
};

/**
 * Exported under its own name so that code can use the type without going through `RouteParams`.
 * Only `mode` is required.
 */
export type ContactFormParams = {
  mode: 'add' | 'edit';
  /** The contact to show, or what a new one starts with. */
  address?: string;
  /** In hex. One address may be saved on several networks. */
  chainId?: string;
  /**
   * Functions in parameters exist only while the app runs. They would be missing from a navigation
   * state that was written as JSON.
   */
  onDelete?: () => void;
};

/**
 * The parameters of each route. A feature replaces its line here when it knows better; a route without a line takes any
 * record or nothing. No secret ever travels here: parameters are kept with the navigation state.
 */
type KnownRouteParams = {
  /**
   * May be opened bare or with a target inside. The target type admits every route name, not only
   * the screens of this stack, so the compiler does not notice a screen that belongs elsewhere.
   */
  [RouteNames.HOME_TABS]: NestedTarget | undefined;
  /**
   * Takes nothing at all. Without this line the route would accept any object, like the others
   * that have no entry.
   */
  [RouteNames.LOCK_SCREEN]: undefined;
  /**
   * The flag is optional inside optional parameters, so missing parameters, {} and an undefined
   * flag all have to mean the same.
   */
  [RouteNames.WALLET_VIEW]: { openNetworkSelector?: boolean } | undefined;
  /**
   * `txIdentifier` is required within the object. `navigate` in `NavigationReference` still has an
   * optional `params`, so a call without any parameters compiles, while an object without this
   * field does not.
   */
  [RouteNames.ACTIVITY_DETAILS]: { chainId?: string; txIdentifier: string; preloadKey?: string };
  /**
   * The sheet gives its choice back through the callback and is told the present one in
   * `selected`. Written as a method, `onSelect` also accepts a handler whose parameter is a
   * narrower union of strings.
   */
  [RouteNames.SHEET.ACTIVITY_NETWORK_FILTER]: { selected: string; onSelect(value: string): void };
  [RouteNames.SHEET.ACTIVITY_TYPE_FILTER]: { selected: string; onSelect(value: string): void };
  /**
   * `isCancel` is required because one sheet serves both cases: left out, it would read as false
   * and silently choose the other one.
   */
  [RouteNames.SHEET.CANCEL_SPEEDUP]: { transactionId: string; isCancel: boolean };
  /**
   * Applies to 'TransactionDetails' alone. 'SheetTransactionDetails', 'MoneyTransactionDetails'
   * and 'BridgeTransactionDetails' are separate routes without a line here and accept any object.
   */
  [RouteNames.TRANSACTION_DETAILS]: { transactionId: string };
  /**
   * Either a screen inside this route, or filters for the route itself. Only a nested target has
   * `screen`, so that field tells the two apart. All filters are optional, which makes {} valid
   * too.
   */
  [RouteNames.TRANSACTIONS_VIEW]:
    | NestedTarget
    | { redirectToOrders?: boolean; entryPoint?: string; initialTypeFilter?: string; initialPerpsFilter?: string }
    | undefined;
  /**
   * Both are plain strings, so the compiler does not catch a misspelt tab.
   */
  [RouteNames.TRENDING_FEED]: { initialTab?: string; source?: string } | undefined;
  /**
   * Required, with no default to fall back on. Just these two spellings compile.
   */
  [RouteNames.VORN_SWAP]: { direction: 'exchange' | 'redemption' };
  /**
   * All fields are optional, so {} is enough. An opener without `onScanSuccess` gets no result
   * from the parameters.
   */
  [RouteNames.QR_TAB_SWITCHER]: {
    initialScreen?: number;
    disableTabber?: boolean;
    origin?: string;
    /** Called once, after the scanner has closed. */
    onScanSuccess?: (data: ScannedData, content: string) => void;
    /** The camera did not start. The scanner says so itself, and stays open for a pasted text. */
    onScanError?: (message: string) => void;
  };
  /**
   * There is no undefined here, unlike for the other stacks: whoever opens the modal stack says
   * which sheet. An example is { screen: 'SheetCancelSpeedup', params: { transactionId: '7',
   * isCancel: true } }.
   */
  [RouteNames.MODAL.ROOT_MODAL_FLOW]: NestedTarget;
  /**
   * This is 'ModalDeleteWallet'. The route of the same key among the multichain accounts is
   * another one and requires a `walletId`.
   */
  [RouteNames.MODAL.DELETE_WALLET]: { isResetWallet?: boolean } | undefined;
  /**
   * The target is checked for one level only. 'OnboardingNav', the screen inside, has no line
   * here, so the parameters that lead further down may be any object.
   */
  [RouteNames.ONBOARDING.ROOT_NAV]: NestedTarget | undefined;
  /**
   * `existing` is a string while `delete` is a boolean. A bare truth test on it holds for every
   * text but the empty one, even for 'false'.
   */
  [RouteNames.ONBOARDING.ONBOARDING]:
    | { onboardingType?: string; existing?: string; delete?: boolean; showErrorReportSentToast?: boolean }
    | undefined;
  /**
   * Undefined and false are different values to the type, and a caller may pass either or no
   * parameters at all.
   */
  [RouteNames.ONBOARDING.LOGIN]: { locked?: boolean } | undefined;
  [RouteNames.ONBOARDING.REHYDRATE]: { isSeedlessPasswordOutdated?: boolean } | undefined;
  [RouteNames.VAULT_RECOVERY.RESTORE_WALLET]: { previousScreen?: string } | undefined;
  /**
   * Everything is optional, so the browser can be opened without a page to load.
   */
  [RouteNames.BROWSER.VIEW]:
    | {
        newTabUrl?: string;
        showTabsView?: boolean;
        timestamp?: number;
        linkType?: string;
        /**
         * The three origin flags are independent in the type: several may be true at once, and
         * none has to be.
         */
        fromTrending?: boolean;
        fromBenefit?: boolean;
        fromMoney?: boolean;
      }
    | undefined;
  /**
   * The one field that cannot be left out is `url`. The entry covers 'SimpleWebview'; 'Webview'
   * has none and takes any object.
   */
  [RouteNames.WEBVIEW.SIMPLE]: { url: string; title?: string };
  /**
   * The text has to match exactly, so a section that is renamed must be changed here and at its
   * callers together.
   */
  [RouteNames.SETTINGS.SECURITY_SETTINGS]: { scrollToSection?: 'kestlytics' | 'data-collection' } | undefined;
  /**
   * Names a keyring by its id. There is no field for the credential itself, which the screen has
   * to obtain in another way.
   */
  [RouteNames.SETTINGS.REVEAL_PRIVATE_CREDENTIAL]: { keyringId?: string; shouldUpdateNav?: boolean } | undefined;
  [RouteNames.SHEET.SDK_CONNECT_V2_OTP]: { otp: string; dappName: string; deadline: number };
  /**
   * Needs both ids, while the group's own screen below needs just the group.
   */
  [RouteNames.MULTICHAIN_ACCOUNTS.ACCOUNT_DETAILS]: { accountId: string; groupId: string };
  [RouteNames.MULTICHAIN_ACCOUNTS.ACCOUNT_GROUP_DETAILS]: { groupId: string };
  /**
   * Account, group and wallet ids are all plain strings in these entries. The compiler checks the
   * field's name but not that the value is an id of the right kind, so a group id given as
   * `accountId` would compile.
   */
  [RouteNames.MULTICHAIN_ACCOUNTS.DELETE_ACCOUNT]: { accountId: string };
  [RouteNames.MULTICHAIN_ACCOUNTS.DELETE_WALLET]: { walletId: string };
  [RouteNames.MULTICHAIN_ACCOUNTS.EDIT_ACCOUNT_NAME]: { groupId: string };
  [RouteNames.MULTICHAIN_ACCOUNTS.PRIVATE_KEY_LIST]: { groupId: string };
  [RouteNames.MULTICHAIN_ACCOUNTS.WALLET_DETAILS]: { walletId: string };
  [RouteNames.CONFIRMATION_SWITCH_ACCOUNT_TYPE]: { address: string };
  /**
   * The key is written out because this name is in the literal list and not in the table. Nothing
   * ties the two together: a key that is misspelt here compiles as an extra entry, and the real
   * route falls back to any object.
   */
  SmartAccountDetails: { address: string };
  /**
   * Unlike most forms of parameters here, undefined is not included: the form has to be told
   * whether it adds or edits.
   */
  [RouteNames.SETTINGS.CONTACT_FORM]: ContactFormParams;
  /**
   * One origin is distinguished. For all others the field is left out.
   */
  [RouteNames.SHEET.NETWORK_SELECTOR]: { source?: 'SendFlow' } | undefined;
  /** With a chain id, the stored network to change. */
  AddNetwork: { chainId?: `0x${string}` } | undefined;
  AdvancedSettings: { scrollToBottom?: boolean } | undefined;
  /**
   * The names differ by direction: the screen is opened with `title`, but the bookmark it hands to
   * the callback has `name`. The callback is required, since it is the way the result leaves the
   * screen.
   */
  AddBookmark: { title: string; url: string; onAddBookmark: (bookmark: { name: string; url: string }) => void };
  /**
   * This and 'OfflineMode' are two routes with equal parameters. A field added to one is not added
   * to the other.
   */
  OfflineModeView: { autoDismissOnReconnect?: boolean } | undefined;
  OfflineMode: { autoDismissOnReconnect?: boolean } | undefined;
  /**
   * The question is asked here, but the hiding is left to the caller's function, so the dialog
   * cannot be opened usefully without it.
   */
  AssetHideConfirmation: { onConfirm: () => void };
};

/**
 * Completes the table so that indexing with any `RouteName` works. 'WalletView' gets its entry
 * from above; 'BridgeView', which has none, gets `object | undefined`. A line added above takes
 * its name out of this second part by itself.
 */
export type RouteParams = KnownRouteParams & {
  /**
   * `object` rules out strings and numbers but says nothing about fields, so a screen without a
   * line has to check what it receives.
   */
  [Name in Exclude<RouteName, keyof KnownRouteParams>]: object | undefined;
};
