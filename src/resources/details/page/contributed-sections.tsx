/*
 * Finds the sections contributed for an object's kind and turns them into elements with an order
 * number, which the caller sorts among its own. Sections declared for the object's exact version
 * win, and those for other versions of the same group fill in for ids that are still missing. Each
 * one left after the visibility check is wrapped in an error boundary, so contributed code can
 * fail in two places, when asked whether it is visible and when drawn, without breaking the rest.
 * Both failures are logged with the contributor's id.
 */
import { uniqBy } from "es-toolkit";
import type { ReactNode } from "react";
import { useDi, useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyWithMetaInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { type Log, logErrorInjectionToken } from "#core/logging/contracts.ts";
import { isOfKind } from "#kube/api/kube-object.ts";
import { getKubeResourceKind, getKubernetesApiVersion } from "#kube/kind-registry/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { detailsPanelSectionInjectionToken } from "#resources/details/sections/contracts.ts";
import { DrawerTitle, NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { tellOthersOfContributionFailure } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { FailureBoundary } from "#ui/elements/error-boundaries/failure-boundary.tsx";

/** Keeps a section that fails from taking the other details along. */
export const ContributedDetailsPanelSectionErrorBoundary = ({
  title,
  source,
  logError,
  children,
}: {
  readonly title: string;
  /** Who has contributed it. */
  readonly source: string;
  readonly logError: Log;
  readonly children: ReactNode;
}) => {
  // Fetched while rendering, as hooks must be, and kept for the failure callback, which runs
  // later.
  const di = useDi();

  return (
    <FailureBoundary
      onFailure={(error, info) => {
        // The log gets the title and the source, while the user sees the title only.
        logError(
          `The details panel section "${title}" contributed by "${source}" failed to render`,
          error,
          info,
        );
        // The source goes along as the id, so that listeners know whose contribution has failed.
        tellOthersOfContributionFailure(di, error, { surface: "details-section", id: source });
      }}
      renderFailure={() => (
        <NoItemsDetailItem>The section "{title}" could not be shown.</NoItemsDetailItem>
      )}
    >
      {children}
    </FailureBoundary>
  );
};

/** The sections that features and extensions have for the object's kind. To be called in an observer. */
export const useContributedSections = ({ object, clusterId }: DetailsProps) => {
  const logError = useInject(logErrorInjectionToken);
  const injectMany = useInject(computedInjectManyWithMetaInjectionToken);
  const { kind } = object;
  // The token is narrowed first by kind and then by version. The wider one is used again below to
  // look through all versions.
  const ofAllVersions = detailsPanelSectionInjectionToken.for(getKubeResourceKind(kind));
  const ofVersion = injectMany(ofAllVersions.for(getKubernetesApiVersion(object.apiVersion))).get();
  // isOfKind lets another version of the same group pass: a section for shop/v1 fits an object of
  // shop/v2, one for other/v2 does not. An id that the exact version already has is skipped, or
  // the section would appear twice.
  const ofOtherVersions = injectMany(ofAllVersions)
    .get()
    .filter(
      ({ instance: { id, apiVersion } }) =>
        apiVersion !== undefined &&
        isOfKind(object, [{ kind, apiVersion }]) &&
        !ofVersion.some(({ instance }) => instance.id === id),
    );

  // Two other versions may carry the same id, and uniqBy keeps the first of them. The ids compared
  // here are those of the sections, while the keys and the log below use the id from the meta
  // data.
  return [...ofVersion, ...uniqBy(ofOtherVersions, ({ instance }) => instance.id)]
    .filter(({ instance: { title, isVisible }, meta: { id } }) => {
      // This runs while the caller renders, outside the boundary of the section, so an error that
      // got through would take all the details along. A section without isVisible is shown, and
      // one whose check throws is hidden.
      try {
        return isVisible?.(object) ?? true;
      } catch (error) {
        logError(`Whether to show the section "${title}" contributed by "${id}" failed`, error);

        return false;
      }
    })
    .map(({ instance: { title, orderNumber, Component }, meta: { id } }) => ({
      orderNumber,
      element: (
        <section key={id} aria-label={title}>
          <DrawerTitle>{title}</DrawerTitle>
          <ContributedDetailsPanelSectionErrorBoundary
            title={title}
            source={id}
            logError={logError}
          >
            <Component resource={object} clusterId={clusterId} />
          </ContributedDetailsPanelSectionErrorBoundary>
        </section>
      ),
    }));
};
