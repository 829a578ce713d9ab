/*
 * Draws a cluster's image if there is one, and otherwise a crest in the cluster's colour.
 */
import { observer } from "mobx-react";
import type { ComponentProps } from "react";
import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { shownClusterInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { KubernetesTillerCrestIcon } from "#ui/components/icons/named-icons.tsx";
import { Div, Img } from "#ui/elements/elements.ts";
import { toVisibleColor } from "#ui/elements/visible-color.ts";
import { ClusterIcon } from "./contracts.ts";

export const ClusterIconComponent = getInjectableComponent2({
  id: "cluster-icon",
  injectionToken: ClusterIcon,
  Component: observer(({ clusterId, ...props }: ComponentProps<typeof ClusterIcon>) => {
    // The id is kept out of `props`, which are spread after the defaults, so a caller may override
    // the size but no stray `clusterId` reaches the element.
    const { icon, color } = useInject(shownClusterInjectionToken, clusterId);
    // An empty image counts as none. The colour is read only without an image, and if it is
    // missing too, the crest keeps its default colour.
    const image = icon.get();

    return (
      <Div $flex $size="m" $flexChild="fixed" {...props}>
        {image ? (
          <Img
            src={image}
            alt=""
            $size="full"
            $border={{ radius: "s" }}
            $style={{ objectFit: "cover" }}
          />
        ) : (
          <KubernetesTillerCrestIcon
            $size="full"
            {...(color.get() && { $style: { color: toVisibleColor(color.get()) } })}
          />
        )}
      </Div>
    );
  }),
});
