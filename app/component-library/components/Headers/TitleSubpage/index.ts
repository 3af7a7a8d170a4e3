export { TitleSubpage as default } from '@nembra/design-system';
