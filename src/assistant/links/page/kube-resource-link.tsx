/*
 * Draws links to Kubernetes objects in answers and opens the details of the object on a click. The
 * drawing component first asks namesObject whether to offer a link at all; the click then runs the
 * opener, which parses the address, connects the cluster, works out the API path and shows the
 * panel. Any failure on that way ends in a notification.
 */
import type { ReactNode } from "react";
import { connectClusterForLinkInjectionToken } from "#catalog/clusters/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { provide } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { createKubeApiURL } from "#kube/api/paths.ts";
import { getKubeResourceKind } from "#kube/kind-registry/contracts.ts";
import { createSelfLinkForKubeResourceInjectionToken } from "#kube/kind-registry/lookups/contracts.ts";
import { showKubeDetailsPanelWithAutoDetectionInjectionToken } from "#resources/details/contracts.ts";
import { Button, Div } from "#ui/elements/elements.ts";
import { getTooltipProps } from "#ui/elements/plugins/tooltip.tsx";
import {
  getAssistantMessageResponseLinkBunch,
  openKubeDetailsPanelByHrefInjectionToken,
} from "../contracts.ts";
import {
  kubeResourceDirective,
  namesObject,
  parseKubeResourceHref,
} from "../kube-resource-directive.ts";

export const openKubeDetailsPanelByHrefInjectable = provide(
  openKubeDetailsPanelByHrefInjectionToken,
  (di) => async (href: string) => {
    const { clusterId, kind, pluralResourceName, ...resource } = parseKubeResourceHref(href);
    const [createSelfLink] = di.injectMany(
      createSelfLinkForKubeResourceInjectionToken.for(getKubeResourceKind(kind)),
    );

    // Checked before the cluster is connected, so a link that can't be resolved fails without that
    // effort. A plural name is enough without a registered kind.
    if (!pluralResourceName && !createSelfLink) {
      throw new Error(
        `Kubernetes has no kind "${kind}" of its own. A custom resource is found by its plural name (pluralResourceName), which is missing.`,
      );
    }

    // A cluster that doesn't get connected ends the attempt quietly: no panel opens and no error
    // is raised.
    if (!(await di.inject(connectClusterForLinkInjectionToken)(clusterId))) {
      return;
    }

    const showDetails = await di.inject(
      showKubeDetailsPanelWithAutoDetectionInjectionToken,
      clusterId,
    );

    // With the plural name "widgets", version acme.io/v1 and name "a", this gives
    // /apis/acme.io/v1/widgets/a. Built-in kinds use the function registered for their kind.
    const selfLink = pluralResourceName
      ? createKubeApiURL({ ...resource, apiPrefix: "/apis", resource: pluralResourceName })
      : di.inject(createSelfLinkForKubeResourceInjectionToken.for(getKubeResourceKind(kind)))(
          resource,
        );

    await showDetails(selfLink);
  },
);

const LinkTooltip = ({ children }: { readonly children: ReactNode }) => (
  <>
    <Div>Click for more details</Div>
    <Div $color="textMuted">{children}</Div>
  </>
);

export const kubeResourceLinkBunch = getAssistantMessageResponseLinkBunch({
  ...kubeResourceDirective,
  LinkComponent: ({ href, children }) => {
    const openDetails = useInject(openKubeDetailsPanelByHrefInjectionToken);
    const showError = useInject(showErrorNotificationInjectionToken);

    // Models make mistakes in long addresses.
    const open = () =>
      openDetails(href).catch((error) => {
        showError(error);
      });

    // A link that can't lead to an object is reduced to its text, so the sentence stays readable.
    return !namesObject(href) ? (
      children
    ) : (
      <Button
        role="link"
        $color="link"
        $font={{ underline: true }}
        $style={{ display: "inline", textAlign: "left" }}
        $tooltip={getTooltipProps({ Content: LinkTooltip, contentProps: { children } })}
        $onClick={open}
      >
        {children}
      </Button>
    );
  },
});
