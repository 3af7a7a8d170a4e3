import { aboutTexts } from './about';
import { accessRestrictedTexts } from './access_restricted';
import { accountActionsTexts } from './account_actions';
import { accountBackupStep5Texts } from './account_backup_step_5';
import { accountDetailsTexts } from './account_details';
import { accountsTexts } from './accounts';
import { activityTexts } from './activity';
import { activityDetailsTexts } from './activity_details';
import { addAssetTexts } from './add_asset';
import { addressBookTexts } from './address_book';
import { advancedChartTexts } from './advanced_chart';
import { alertSystemTexts } from './alert_system';
import { amountEntryTexts } from './amount_entry';
import { appSettingsTexts } from './app_settings';
import { assetActivationTexts } from './asset_activation';
import { assetDetailsTexts } from './asset_details';
import { assetOverviewTexts } from './asset_overview';
import { autocompleteTexts } from './autocomplete';
import { backupAndSyncTexts } from './backupAndSync';
import { bannerTexts } from './banner';
import { batchSellTexts } from './batch_sell';
import { blockaidBannerTexts } from './blockaid_banner';
import { bottomNavTexts } from './bottom_nav';
import { bridgeTexts } from './bridge';
import { bridgeTransactionDetailsTexts } from './bridge_transaction_details';
import { browserTexts } from './browser';
import { cardTexts } from './card';
import { choosePasswordTexts } from './choose_password';
import { collectibleTexts } from './collectible';
import { confirmTexts } from './confirm';
import { controlsTexts } from './controls';
import { deepLinkModalTexts } from './deep_link_modal';
import { deeplinkTexts } from './deeplink';
import { defiPositionsTexts } from './defi_positions';
import { depositTexts } from './deposit';
import { developerTexts } from './developer';
import { drawerTexts } from './drawer';
import { drawingFailedTexts } from './drawing_failed';
import { earnTexts } from './earn';
import { earnAmountTexts } from './earn_amount';
import { earnLendingTexts } from './earn_lending';
import { ecosystemTexts } from './ecosystem';
import { errorSheetTexts } from './error_sheet';
import { experienceEnhancerModalTexts } from './experience_enhancer_modal';
import { fiatOnRampTexts } from './fiat_on_ramp';
import { fiatOnRampAggregatorTexts } from './fiat_on_ramp_aggregator';
import { hardwareWalletTexts } from './hardware_wallet';
import { homepageTexts } from './homepage';
import { importFromSeedTexts } from './import_from_seed';
import { importNewSecretRecoveryPhraseTexts } from './import_new_secret_recovery_phrase';
import { importPrivateKeyTexts } from './import_private_key';
import { kusdTexts } from './kusd';
import { ledgerTexts } from './ledger';
import { loginTexts } from './login';
import { manualBackupStep1Texts } from './manual_backup_step_1';
import { manualBackupStep2Texts } from './manual_backup_step_2';
import { marketInsightsTexts } from './market_insights';
import { moneyTexts } from './money';
import { moxelsTexts } from './moxels';
import { multichainAccountsTexts } from './multichain_accounts';
import { navigationTexts } from './navigation';
import { networkConnectionBannerTexts } from './network_connection_banner';
import { networkInformationTexts } from './network_information';
import { networksTexts } from './networks';
import { nftDetailsTexts } from './nft_details';
import { notificationsTexts } from './notifications';
import { offlineModeTexts } from './offline_mode';
import { onboardingTexts } from './onboarding';
import { onboardingQuestionsTexts } from './onboarding_questions';
import { onboardingSuccessTexts } from './onboarding_success';
import { onboardingWizardTexts } from './onboarding_wizard';
import { optinMetricsTexts } from './optin_metrics';
import { payTexts } from './pay';
import { permissionsTexts } from './permissions';
import { perpsTexts } from './perps';
import { phishingTexts } from './phishing';
import { predictTexts } from './predict';
import { priceAlertsTexts } from './price_alerts';
import { privacyPolicyTexts } from './privacy_policy';
import { privatePointsTexts } from './private_points';
import { protectYourWalletTexts } from './protect_your_wallet';
import { qrHardwareTexts } from './qr_hardware';
import { qrScannerTexts } from './qr_scanner';
import { quickBuyTexts } from './quick_buy';
import { rampsOrderDetailsTexts } from './ramps_order_details';
import { recoveryPhraseTexts } from './recovery_phrase';
import { relativeTimeTexts } from './relative_time';
import { remoteAppsTexts } from './remote_apps';
import { resetPasswordTexts } from './reset_password';
import { restoreWalletTexts } from './restore_wallet';
import { revealCredentialTexts } from './reveal_credential';
import { reviewPromptTexts } from './review_prompt';
import { rewardsTexts } from './rewards';
import { sdkTexts } from './sdk';
import { sdkConnectV2Texts } from './sdk_connect_v2';
import { securityTrustTexts } from './security_trust';
import { sendTexts } from './send';
import { simulationDetailsTexts } from './simulation_details';
import { smartTransactionsTexts } from './smart_transactions';
import { socialLeaderboardTexts } from './social_leaderboard';
import { spamFilterTexts } from './spam_filter';
import { srpSecurityQuizTexts } from './srp_security_quiz';
import { stakeTexts } from './stake';
import { startupTexts } from './startup';
import { storageTexts } from './storage';
import { supportConsentTexts } from './support_consent';
import { swapsTexts } from './swaps';
import { templateConfirmationTexts } from './template_confirmation';
import { toastTexts } from './toast';
import { tokenTexts } from './token';
import { transactionTexts } from './transaction';
import { transactionDetailsTexts } from './transaction_details';
import { transactionsTexts } from './transactions';
import { trendingTexts } from './trending';
import { updateNeededTexts } from './update_needed';
import { vornTexts } from './vorn';
import { vornAnnouncementsTexts } from './vorn_announcements';
import { vornPoolTexts } from './vorn_pool';
import { vornRegistrationTexts } from './vorn_registration';
import { vornStakingTexts } from './vorn_staking';
import { vornTradeTexts } from './vorn_trade';
import { walletTexts } from './wallet';
import { walletCreationErrorTexts } from './wallet_creation_error';
import { watchlistTexts } from './watchlist';
import { webPageTexts } from './web_page';
import { webviewErrorTexts } from './webview_error';
import { whatsHappeningTexts } from './whats_happening';
import { yieldTexts } from './yield';

/**
 * The English texts. Each section has its own file, which is loaded when one of its texts is first used. The compiler
 * checks every text key in the app against them.
 */
export const en = {
  about: () => aboutTexts,
  access_restricted: () => accessRestrictedTexts,
  account_actions: () => accountActionsTexts,
  account_backup_step_5: () => accountBackupStep5Texts,
  account_details: () => accountDetailsTexts,
  accounts: () => accountsTexts,
  activity: () => activityTexts,
  activity_details: () => activityDetailsTexts,
  add_asset: () => addAssetTexts,
  address_book: () => addressBookTexts,
  advanced_chart: () => advancedChartTexts,
  alert_system: () => alertSystemTexts,
  amount_entry: () => amountEntryTexts,
  app_settings: () => appSettingsTexts,
  asset_activation: () => assetActivationTexts,
  asset_details: () => assetDetailsTexts,
  asset_overview: () => assetOverviewTexts,
  autocomplete: () => autocompleteTexts,
  backupAndSync: () => backupAndSyncTexts,
  banner: () => bannerTexts,
  batch_sell: () => batchSellTexts,
  blockaid_banner: () => blockaidBannerTexts,
  bottom_nav: () => bottomNavTexts,
  bridge: () => bridgeTexts,
  bridge_transaction_details: () => bridgeTransactionDetailsTexts,
  browser: () => browserTexts,
  card: () => cardTexts,
  choose_password: () => choosePasswordTexts,
  collectible: () => collectibleTexts,
  confirm: () => confirmTexts,
  controls: () => controlsTexts,
  deep_link_modal: () => deepLinkModalTexts,
  deeplink: () => deeplinkTexts,
  defi_positions: () => defiPositionsTexts,
  deposit: () => depositTexts,
  developer: () => developerTexts,
  drawing_failed: () => drawingFailedTexts,
  drawer: () => drawerTexts,
  earn: () => earnTexts,
  earn_amount: () => earnAmountTexts,
  earn_lending: () => earnLendingTexts,
  ecosystem: () => ecosystemTexts,
  error_sheet: () => errorSheetTexts,
  experience_enhancer_modal: () => experienceEnhancerModalTexts,
  fiat_on_ramp: () => fiatOnRampTexts,
  fiat_on_ramp_aggregator: () => fiatOnRampAggregatorTexts,
  hardware_wallet: () => hardwareWalletTexts,
  homepage: () => homepageTexts,
  import_from_seed: () => importFromSeedTexts,
  import_new_secret_recovery_phrase: () => importNewSecretRecoveryPhraseTexts,
  import_private_key: () => importPrivateKeyTexts,
  ledger: () => ledgerTexts,
  login: () => loginTexts,
  manual_backup_step_1: () => manualBackupStep1Texts,
  manual_backup_step_2: () => manualBackupStep2Texts,
  market_insights: () => marketInsightsTexts,
  money: () => ({ ...moneyTexts, ...kusdTexts }),
  moxels: () => moxelsTexts,
  multichain_accounts: () => multichainAccountsTexts,
  navigation: () => navigationTexts,
  network_connection_banner: () => networkConnectionBannerTexts,
  network_information: () => networkInformationTexts,
  networks: () => networksTexts,
  nft_details: () => nftDetailsTexts,
  notifications: () => notificationsTexts,
  offline_mode: () => offlineModeTexts,
  onboarding: () => onboardingTexts,
  onboarding_questions: () => onboardingQuestionsTexts,
  onboarding_success: () => onboardingSuccessTexts,
  onboarding_wizard: () => onboardingWizardTexts,
  optin_metrics: () => optinMetricsTexts,
  permissions: () => permissionsTexts,
  pay: () => payTexts,
  perps: () => perpsTexts,
  phishing: () => phishingTexts,
  predict: () => predictTexts,
  price_alerts: () => priceAlertsTexts,
  privacy_policy: () => privacyPolicyTexts,
  private_points: () => privatePointsTexts,
  protect_your_wallet: () => protectYourWalletTexts,
  qr_hardware: () => qrHardwareTexts,
  qr_scanner: () => qrScannerTexts,
  quick_buy: () => quickBuyTexts,
  ramps_order_details: () => rampsOrderDetailsTexts,
  recovery_phrase: () => recoveryPhraseTexts,
  reset_password: () => resetPasswordTexts,
  restore_wallet: () => restoreWalletTexts,
  relative_time: () => relativeTimeTexts,
  reveal_credential: () => revealCredentialTexts,
  review_prompt: () => reviewPromptTexts,
  rewards: () => rewardsTexts,
  remote_apps: () => remoteAppsTexts,
  sdk: () => sdkTexts,
  sdk_connect_v2: () => sdkConnectV2Texts,
  security_trust: () => securityTrustTexts,
  send: () => sendTexts,
  simulation_details: () => simulationDetailsTexts,
  smart_transactions: () => smartTransactionsTexts,
  social_leaderboard: () => socialLeaderboardTexts,
  spam_filter: () => spamFilterTexts,
  srp_security_quiz: () => srpSecurityQuizTexts,
  stake: () => stakeTexts,
  startup: () => startupTexts,
  storage: () => storageTexts,
  support_consent: () => supportConsentTexts,
  swaps: () => swapsTexts,
  template_confirmation: () => templateConfirmationTexts,
  toast: () => toastTexts,
  token: () => tokenTexts,
  transaction: () => transactionTexts,
  transaction_details: () => transactionDetailsTexts,
  transactions: () => transactionsTexts,
  trending: () => trendingTexts,
  vorn: () => vornTexts,
  update_needed: () => updateNeededTexts,
  vorn_announcements: () => vornAnnouncementsTexts,
  vorn_pool: () => vornPoolTexts,
  vorn_registration: () => vornRegistrationTexts,
  vorn_staking: () => vornStakingTexts,
  vorn_trade: () => vornTradeTexts,
  watchlist: () => watchlistTexts,
  wallet: () => walletTexts,
  wallet_creation_error: () => walletCreationErrorTexts,
  web_page: () => webPageTexts,
  webview_error: () => webviewErrorTexts,
  whats_happening: () => whatsHappeningTexts,
  yield: () => yieldTexts,
};
