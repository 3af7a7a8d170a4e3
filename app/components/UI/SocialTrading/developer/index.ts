export { SocialLeaderboardDeveloperOptionsSection } from './SocialLeaderboardDeveloperOptionsSection';
