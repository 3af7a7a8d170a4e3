export { DestinationRow } from './DestinationRow';
export { DestinationTile } from './DestinationTile';
export { type Destination, selectIsOffered } from './useDestination';
