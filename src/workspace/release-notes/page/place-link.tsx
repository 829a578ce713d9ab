/*
 * Provides links that lead from the text of release notes into the application. A click hands a
 * place, which is a kind with parameters, to one shared function, which looks up a navigation
 * target for that kind and performs the navigation. The link to a cluster page builds on the
 * general one and fills in the current cluster.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import type { Place } from "#shell/sub-windows/kinds/places/contracts.ts";
import { Button } from "#ui/elements/elements.ts";
import { currentClusterIdInjectionToken } from "#workspace/main-view/contracts.ts";
import {
  navigationTargetInjectionToken,
  performNavigationInjectionToken,
} from "#workspace/navigation/contracts.ts";

export const goToPlaceInjectable = make("go-to-place-of-release-notes", (di) =>
  di.inject(withOrphanPromiseForInjectionToken)("go-to-place")(async ({ kind, params }: Place) => {
    // The first target for the kind is taken. If no feature has declared one, the list is empty
    // and the click does nothing.
    const [target] = di.injectMany(navigationTargetInjectionToken.for(kind));

    if (target) {
      await di.inject(performNavigationInjectionToken)({ kind, params, target });
    }
  }),
);

type Props = { readonly children: ReactNode };

/** Leads to a place, which features of any area may have declared: so it is named by its kind. */
export const PlaceLink = ({ place, children }: Props & { readonly place: Place }) => {
  const goTo = useInject(goToPlaceInjectable);

  return (
    <Button role="link" $color="link" $font={{ underline: true }} $onClick={() => goTo(place)}>
      {children}
    </Button>
  );
};

/** Leads to a page of the cluster that the user is at. */
export const ClusterPageLink = observer(({ path, children }: Props & { readonly path: string }) => {
  // Without a current cluster there is nowhere to lead, so the text stays, in bold. As an
  // observer, it turns into a link once there is a cluster.
  const clusterId = useInject(currentClusterIdInjectionToken).get();

  return clusterId === undefined ? (
    <b>{children}</b>
  ) : (
    <PlaceLink place={{ kind: "cluster-page", params: { clusterId, resource: path } }}>
      {children}
    </PlaceLink>
  );
});
