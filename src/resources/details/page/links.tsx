import type { ComponentProps } from "react";
import { useInjectDeferAwait } from "#core/container/components/use-sync-inject.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { canNameObject } from "#kube/api/paths.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { Button } from "#ui/elements/elements.ts";
import {
  showKubeDetailsPanelForRefInjectionToken,
  showKubeObjectDetailsPanelInjectionToken,
} from "../contracts.ts";

type ButtonProps = ComponentProps<typeof Button>;

const LinkButton = (props: ButtonProps) => (
  <Button $color="link" $textAlign="left" $font={{ forceWrap: true }} {...props} />
);

/** Names another object of the cluster, and leads to its details, if there can be one of that name. */
export const LocalRefLinkButton = ({
  apiVersion,
  kind,
  name,
  namespace,
  clusterId,
  tabId,
  children = name,
  ...props
}: ButtonProps &
  ClusterTab & {
    readonly apiVersion: string;
    readonly kind: string;
    readonly name: string;
    /** Objects of the cluster itself have none. */
    readonly namespace?: string | undefined;
  }) => {
  const show = useInjectDeferAwait(showKubeDetailsPanelForRefInjectionToken, { clusterId, tabId });

  return canNameObject({ name, namespace }) ? (
    <LinkButton $onClick={() => show({ apiVersion, kind, name, namespace })} {...props}>
      {children}
    </LinkButton>
  ) : (
    children
  );
};

/** The same for an object that is there. */
export const KubeObjectDetailsLink = ({
  object,
  clusterId,
  tabId,
  ...props
}: ButtonProps & ClusterTab & { readonly object: KubeObject }) => {
  const show = useInjectDeferAwait(showKubeObjectDetailsPanelInjectionToken, tabId);

  return (
    <LinkButton $onClick={() => show({ clusterId, selfLink: object.selfLink })} {...props}>
      {object.getName()}
    </LinkButton>
  );
};
