import { createContext, type ReactNode, useContext, useEffect, useMemo, useRef } from 'react';
import { EngineHolder } from '~/core/Engine/holder';

/** The credentials that the applicant has chosen. */
type Credentials = { email: string; password: string };

type Applicant = {
  getCredentials(): Credentials | undefined;
  setCredentials(credentials: Credentials | undefined): void;
};

const ApplicantContext = createContext<Applicant | undefined>(undefined);

/**
 * Keeps the password between the steps of one application, in memory only, until the wallet locks or the user leaves.
 */
export function ApplicantProvider({ children }: { children: ReactNode }) {
  const credentials = useRef<Credentials>(undefined);
  const applicant = useMemo<Applicant>(
    () => ({
      getCredentials: () => credentials.current,
      setCredentials: (given) => {
        credentials.current = given;
      },
    }),
    [],
  );
  useEffect(() => {
    const { controllerMessenger } = EngineHolder;
    const forget = () => applicant.setCredentials(undefined);
    controllerMessenger.subscribe('KeyringController:lock', forget);
    return () => {
      controllerMessenger.unsubscribe('KeyringController:lock', forget);
      forget();
    };
  }, [applicant]);
  return <ApplicantContext value={applicant}>{children}</ApplicantContext>;
}

export function useApplicant(): Applicant {
  const applicant = useContext(ApplicantContext);
  if (!applicant) throw new Error('Nobody applies for a card here');
  return applicant;
}
