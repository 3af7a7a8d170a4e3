/*
 * Shows alert banners in each severity, banners with actions, and tags with and without an icon.
 * It keeps no state, and its handlers return undefined, so a press on an action or a close button
 * changes nothing here.
 */
import { BannerAlert, BannerAlertSeverity, BannerBase, Tag, TagSeverity } from '@nembra/design-system';
import { Sample } from './Sample';

/**
 * Object.entries supplies both halves of a sample: the enum's key becomes the heading or tag text,
 * and its value goes to the component as the severity. The second run of tags repeats the first
 * with an icon and rounded ends.
 */
export function BannerSection() {
  return (
    <>
      {Object.entries(BannerAlertSeverity).map(([name, severity]) => (
        <Sample key={name} name={name}>
          <BannerAlert
            severity={severity}
            title="This network isn't answering"
            description="Your money is safe. Try again, or choose another node."
          />
        </Sample>
      ))}
      <Sample name="With an action and a close button">
        <BannerAlert
          severity="warning"
          title="Back up your wallet"
          description="Without the recovery phrase nobody can bring your money back."
          actionButtonLabel="Back up"
          actionButtonOnPress={() => undefined}
          onClose={() => undefined}
        />
        <BannerBase
          title="New version"
          actionButtonLabel="Update"
          actionButtonOnPress={() => undefined}
          actionButtonLayout="end"
        />
      </Sample>
      <Sample name="Tags" isRow>
        {Object.entries(TagSeverity).map(([name, severity]) => (
          <Tag key={name} severity={severity}>
            {name}
          </Tag>
        ))}
        {Object.entries(TagSeverity).map(([name, severity]) => (
          <Tag key={name} severity={severity} startIconName="AfterHours" twClassName="rounded-full px-2">
            {name}
          </Tag>
        ))}
      </Sample>
    </>
  );
}
