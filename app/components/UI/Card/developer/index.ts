export { CardDeveloperOptionsSection } from './CardDeveloperOptionsSection';
