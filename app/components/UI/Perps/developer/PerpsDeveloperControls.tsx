/** Empty: there is only one exchange, and the local back ends can break its connection or add markets. */
export const PerpsProviderToggle = () => null;
export const PerpsConnectionErrorButton = () => null;
export const PerpsHIP3DebugButton = () => null;

/** Keeps the place of these controls among the developer options. */
export const PerpsDeveloperControls = () => (
  <>
    <PerpsProviderToggle />
    <PerpsConnectionErrorButton />
    <PerpsHIP3DebugButton />
  </>
);
