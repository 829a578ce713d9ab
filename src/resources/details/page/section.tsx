import type { ReactNode } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { DrawerTitle, NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { tellOfContributionFailureInjectable } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { FailureBoundary } from "#ui/elements/error-boundaries/failure-boundary.tsx";

/** Whatever a part of the details waits for, or can't read of an odd object, the others are there. */
export const PartOfDetails = ({
  id,
  object,
  failure,
  children,
}: {
  readonly id: string;
  readonly object?: KubeObject | undefined;
  /** Takes the place of what can't be shown. */
  readonly failure: ReactNode;
  readonly children: ReactNode;
}) => {
  const tellOfFailure = useInject(tellOfContributionFailureInjectable);

  return (
    <FailureBoundary
      subject={object}
      onFailure={(error) => tellOfFailure(error, { surface: "details", id })}
      renderFailure={() => failure}
    >
      {children}
    </FailureBoundary>
  );
};

/** A part of the details under a title of its own. */
export const Section = ({
  title,
  object,
  children,
}: {
  readonly title: string;
  readonly object?: KubeObject | undefined;
  readonly children: ReactNode;
}) => (
  <section aria-label={title}>
    <DrawerTitle>{title}</DrawerTitle>
    <PartOfDetails
      id={title}
      object={object}
      failure={<NoItemsDetailItem>The section "{title}" could not be shown.</NoItemsDetailItem>}
    >
      {children}
    </PartOfDetails>
  </section>
);
