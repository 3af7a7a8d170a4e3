export { OTAUpdatesModal } from './OTAUpdatesModal';
export { UpdateNeeded } from './UpdateNeeded';
export { createUpdateNeededNavDetails, useMinimumVersions } from './useMinimumVersions';
