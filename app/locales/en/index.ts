import accountActions from './account_actions';
import accountBackupStep5 from './account_backup_step_5';
import accountDetails from './account_details';
import accounts from './accounts';
import activity from './activity';
import activityDetails from './activity_details';
import addAsset from './add_asset';
import addressBook from './address_book';
import alertSystem from './alert_system';
import appSettings from './app_settings';
import assetActivation from './asset_activation';
import assetDetails from './asset_details';
import assetOverview from './asset_overview';
import backupAndSync from './backupAndSync';
import banner from './banner';
import blockaidBanner from './blockaid_banner';
import bottomNav from './bottom_nav';
import bridge from './bridge';
import bridgeTransactionDetails from './bridge_transaction_details';
import browser from './browser';
import card from './card';
import choosePassword from './choose_password';
import collectible from './collectible';
import confirm from './confirm';
import controls from './controls';
import deepLinkModal from './deep_link_modal';
import deeplink from './deeplink';
import deposit from './deposit';
import developer from './developer';
import drawer from './drawer';
import earn from './earn';
import ecosystem from './ecosystem';
import errorSheet from './error_sheet';
import fiatOnRamp from './fiat_on_ramp';
import fiatOnRampAggregator from './fiat_on_ramp_aggregator';
import hardwareWallet from './hardware_wallet';
import homepage from './homepage';
import importFromSeed from './import_from_seed';
import importNewSecretRecoveryPhrase from './import_new_secret_recovery_phrase';
import importPrivateKey from './import_private_key';
import ledger from './ledger';
import login from './login';
import manualBackupStep1 from './manual_backup_step_1';
import manualBackupStep2 from './manual_backup_step_2';
import marketInsights from './market_insights';
import money from './money';
import multichainAccounts from './multichain_accounts';
import networkConnectionBanner from './network_connection_banner';
import networkInformation from './network_information';
import networks from './networks';
import nftDetails from './nft_details';
import notifications from './notifications';
import offlineMode from './offline_mode';
import onboarding from './onboarding';
import onboardingSuccess from './onboarding_success';
import onboardingWizard from './onboarding_wizard';
import optinMetrics from './optin_metrics';
import permissions from './permissions';
import perps from './perps';
import phishing from './phishing';
import predict from './predict';
import priceAlerts from './price_alerts';
import privacyPolicy from './privacy_policy';
import privatePoints from './private_points';
import protectYourWallet from './protect_your_wallet';
import qrScanner from './qr_scanner';
import rampsOrderDetails from './ramps_order_details';
import recoveryPhrase from './recovery_phrase';
import resetPassword from './reset_password';
import restoreWallet from './restore_wallet';
import revealCredential from './reveal_credential';
import reviewPrompt from './review_prompt';
import rewards from './rewards';
import sdkConnectV2 from './sdk_connect_v2';
import securityTrust from './security_trust';
import send from './send';
import simulationDetails from './simulation_details';
import socialLeaderboard from './social_leaderboard';
import spamFilter from './spam_filter';
import srpSecurityQuiz from './srp_security_quiz';
import stake from './stake';
import startup from './startup';
import storage from './storage';
import swaps from './swaps';
import templateConfirmation from './template_confirmation';
import toast from './toast';
import token from './token';
import transaction from './transaction';
import transactionDetails from './transaction_details';
import transactions from './transactions';
import trending from './trending';
import vornAnnouncements from './vorn_announcements';
import vornRegistration from './vorn_registration';
import wallet from './wallet';
import walletCreationError from './wallet_creation_error';
import webPage from './web_page';
import webviewError from './webview_error';
import whatsHappening from './whats_happening';
import yieldTexts from './yield';

/** The reference texts, one file for each section. Every key in the app is checked against them. */
export const en = {
  account_actions: accountActions,
  account_backup_step_5: accountBackupStep5,
  account_details: accountDetails,
  accounts,
  activity,
  activity_details: activityDetails,
  add_asset: addAsset,
  address_book: addressBook,
  alert_system: alertSystem,
  app_settings: appSettings,
  asset_activation: assetActivation,
  asset_details: assetDetails,
  asset_overview: assetOverview,
  backupAndSync,
  banner,
  blockaid_banner: blockaidBanner,
  bottom_nav: bottomNav,
  bridge,
  bridge_transaction_details: bridgeTransactionDetails,
  browser,
  card,
  choose_password: choosePassword,
  collectible,
  confirm,
  controls,
  deep_link_modal: deepLinkModal,
  deeplink,
  deposit,
  developer,
  drawer,
  earn,
  ecosystem,
  error_sheet: errorSheet,
  fiat_on_ramp: fiatOnRamp,
  fiat_on_ramp_aggregator: fiatOnRampAggregator,
  hardware_wallet: hardwareWallet,
  homepage,
  import_from_seed: importFromSeed,
  import_new_secret_recovery_phrase: importNewSecretRecoveryPhrase,
  import_private_key: importPrivateKey,
  ledger,
  login,
  manual_backup_step_1: manualBackupStep1,
  manual_backup_step_2: manualBackupStep2,
  market_insights: marketInsights,
  money,
  multichain_accounts: multichainAccounts,
  network_connection_banner: networkConnectionBanner,
  network_information: networkInformation,
  networks,
  nft_details: nftDetails,
  notifications,
  offline_mode: offlineMode,
  onboarding,
  onboarding_success: onboardingSuccess,
  onboarding_wizard: onboardingWizard,
  optin_metrics: optinMetrics,
  permissions,
  perps,
  phishing,
  predict,
  price_alerts: priceAlerts,
  privacy_policy: privacyPolicy,
  private_points: privatePoints,
  protect_your_wallet: protectYourWallet,
  qr_scanner: qrScanner,
  ramps_order_details: rampsOrderDetails,
  recovery_phrase: recoveryPhrase,
  reset_password: resetPassword,
  restore_wallet: restoreWallet,
  reveal_credential: revealCredential,
  review_prompt: reviewPrompt,
  rewards,
  sdk_connect_v2: sdkConnectV2,
  security_trust: securityTrust,
  send,
  simulation_details: simulationDetails,
  social_leaderboard: socialLeaderboard,
  spam_filter: spamFilter,
  srp_security_quiz: srpSecurityQuiz,
  stake,
  startup,
  storage,
  swaps,
  template_confirmation: templateConfirmation,
  toast,
  token,
  transaction,
  transaction_details: transactionDetails,
  transactions,
  trending,
  vorn_announcements: vornAnnouncements,
  vorn_registration: vornRegistration,
  wallet,
  wallet_creation_error: walletCreationError,
  web_page: webPage,
  webview_error: webviewError,
  whats_happening: whatsHappening,
  yield: yieldTexts,
} as const;
