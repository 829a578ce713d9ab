/*
 * Shows the status of a deployment, worked out from the object it is given, with an explanation on
 * hover.
 */
import type { Deployment } from "#kube/kinds/deployment/deployment.ts";
import {
  getHumanReadableStatus,
  toHumanReadableExplanation,
} from "#kube/kinds/deployment/deployment-status.ts";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { Span } from "#ui/elements/elements.ts";

/** The state of a deployment in one word, which its tooltip explains. */
export const DeploymentHumanReadableStatus = ({
  deployment,
}: {
  readonly deployment: Deployment;
}) => {
  // Worked out once and used twice, so the word and its explanation can't disagree.
  const status = getHumanReadableStatus(deployment);

  return (
    <Span $tooltip={toHumanReadableExplanation(status)}>
      <StatusText status={status} />
    </Span>
  );
};
