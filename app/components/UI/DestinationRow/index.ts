export { type Destination, DestinationRow, selectIsOffered } from './DestinationRow';
