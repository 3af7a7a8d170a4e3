/*
 * Gives a short preview of the partners' benefits on the rewards dashboard. The list comes from
 * useBenefits, which has already dropped the expired ones, and a press on a row or on the
 * section's link leads to the same full page.
 */
import { AvatarIcon, ListItem } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { DashboardSection } from '../dashboard/sections';
import { useBenefits } from './useBenefits';

const SHOWN = 2;

/** Shows some of the partners' benefits for members. */
export function BenefitsSection() {
  const { navigate } = useNavigation<NavigationReference>();
  const { benefits = [] } = useBenefits();
  // While loading or after a failed first load the list defaults to empty, so the section stays
  // away without a skeleton or an error.
  if (benefits.length === 0) return null;
  const openAll = () => navigate(RouteNames.REWARDS_BENEFITS_VIEW);
  return (
    <DashboardSection title={strings('rewards.benefits.title')} onViewAll={openAll} testID="rewards-benefits-section">
      {benefits.slice(0, SHOWN).map(({ id, longTitle, shortDescription }) => (
        <ListItem
          key={id}
          avatar={<AvatarIcon iconName="Ticket" />}
          title={longTitle}
          description={shortDescription}
          onPress={openAll}
        />
      ))}
    </DashboardSection>
  );
}
