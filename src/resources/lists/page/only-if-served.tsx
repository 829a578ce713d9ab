import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { clusterKnownResourcesInjectionToken } from "#kube/clusters/contracts.ts";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { P, Span } from "#ui/elements/elements.ts";

/** A page of an add-on, or what tells why there is none: users can remove add-ons while they look at them. */
export const OnlyIfServed = observer(
  ({
    clusterId,
    resources,
    name,
    children,
  }: {
    readonly clusterId: string;
    /** The paths of which the cluster must serve one. */
    readonly resources: readonly string[];
    /** "Helm Releases" */
    readonly name: string;
    readonly children: ReactNode;
  }) => {
    const known = useInject(clusterKnownResourcesInjectionToken, clusterId);

    // Nothing is known of a cluster that is not connected yet.
    return known.size === 0 || resources.some((resource) => known.has(resource)) ? (
      children
    ) : (
      <InfoPanel>
        <Span $font={{ bold: "600" }}>This cluster has no {name}.</Span>
        <P>The add-on that brings them is not installed, or has been removed.</P>
      </InfoPanel>
    );
  },
);
