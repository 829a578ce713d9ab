/*
 * Renders a button in the role of a link that opens a tab with the objects of a definition.
 */
import type { ComponentProps } from "react";
import { useInjectDeferAwait } from "#core/container/components/use-sync-inject.ts";
import { toResourcePath } from "#kube/api/paths.ts";
import type { CustomResourceDefinition } from "#kube/kinds/custom-resource-definition/custom-resource-definition.ts";
import { showEphemeralTabInjectionToken } from "#resources/tabs/contracts.ts";
import { Button } from "#ui/elements/elements.ts";

/** Names the kind that a definition brings, and leads to its objects. */
export const DefinedObjectsLink = ({
  definition,
  clusterId,
  ...props
}: ComponentProps<typeof Button> & {
  readonly definition: CustomResourceDefinition;
  readonly clusterId: string;
}) => {
  const showTab = useInjectDeferAwait(showEphemeralTabInjectionToken, undefined);
  // The path names group and plural but no version, such as "/apis/cert-manager.io/certificates".
  const resource = toResourcePath(definition.getResourceApiBase()) ?? "";

  // The caller's props come last, so they can set the look and also replace the role or the click
  // handler.
  return (
    <Button role="link" $onClick={() => showTab({ clusterId, resource })} {...props}>
      {definition.getResourceKind()}
    </Button>
  );
};
