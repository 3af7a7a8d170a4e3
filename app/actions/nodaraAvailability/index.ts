/** The node provider refuses service where the user is. */
export const setNodaraAvailabilityBlocked = () => ({ type: 'NODARA_AVAILABILITY_BLOCKED' }) as const;
export const setNodaraAvailabilityNotBlocked = () => ({ type: 'NODARA_AVAILABILITY_NOT_BLOCKED' }) as const;
