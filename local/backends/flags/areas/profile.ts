export const profileFlags = {
  complianceEnabled: true,
};
