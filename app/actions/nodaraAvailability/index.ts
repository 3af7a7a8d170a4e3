/** Records that the node provider refuses requests from the user's location. */
export const setNodaraAvailabilityBlocked = () => ({ type: 'NODARA_AVAILABILITY_BLOCKED' }) as const;
export const setNodaraAvailabilityNotBlocked = () => ({ type: 'NODARA_AVAILABILITY_NOT_BLOCKED' }) as const;
