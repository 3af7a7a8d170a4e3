export { TitleSubpage } from '@nembra/design-system';
