/*
 * Draws an AWS profile's row in the navigator: a folder row with a link to the profile's problem,
 * if it has one, and the icon at the right. The link hands the profile's id and current phase to
 * the mending function, so the phase decides which help is given.
 */
import {
  type NavigatorNodeProps,
  navigatorNodeComponentInjectionToken,
} from "#catalog/navigator/contracts.ts";
import { NavigatorFolderRow, NavigatorIconRight } from "#catalog/navigator/page/rows/contracts.ts";
import { awsProfileKind, awsProfilePhases } from "#clouds/aws/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import { Button } from "#ui/elements/elements.ts";
import { mendAwsProfileInjectable } from "./mending.tsx";

/** Says what keeps a profile from listing its clusters, and helps when it is clicked. */
const Problem = ({ entity: { metadata, status } }: { readonly entity: Entity }) => {
  const mend = useInject(mendAwsProfileInjectable);

  // Nothing is drawn while the profile has no status yet, or once it is available. The reason is
  // cut off at 80 pixels, so the tooltip carries the message, or the whole reason where there is
  // no message.
  return (
    status &&
    status.phase !== awsProfilePhases.available && (
      <Button
        $color="link"
        $font={{ size: "xs", noWrap: true }}
        // The name of the profile matters more.
        $style={{ maxWidth: 80, overflow: "hidden", textOverflow: "ellipsis" }}
        $tooltip={{ contentText: status.message ?? status.reason, position: "right" }}
        $onClick={() => mend(metadata.id, status.phase)}
      >
        {status.reason}
      </Button>
    )
  );
};

/**
 * Registered for the profile kind alone, so rows of other kinds are not affected.
 */
export const awsProfileNavigatorNode = getInjectableComponent({
  id: "aws-profile-navigator-node",
  injectionToken: navigatorNodeComponentInjectionToken.for(awsProfileKind),
  Component: ({ node, tree }: NavigatorNodeProps) => (
    <NavigatorFolderRow node={node} tree={tree}>
      <Problem entity={node.value} />
      <NavigatorIconRight node={node} />
    </NavigatorFolderRow>
  ),
});
