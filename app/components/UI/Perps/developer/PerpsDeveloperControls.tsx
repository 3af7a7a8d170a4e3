/** There is one exchange to choose from, and the local world breaks its line and adds its markets. */
export const PerpsProviderToggle = () => null;
export const PerpsConnectionErrorButton = () => null;
export const PerpsHIP3DebugButton = () => null;

/** They keep their place among the options. */
export const PerpsDeveloperControls = () => (
  <>
    <PerpsProviderToggle />
    <PerpsConnectionErrorButton />
    <PerpsHIP3DebugButton />
  </>
);
