/*
 * Draws the containers of a pod as a row of small status bricks, each with a tooltip that tells
 * its state and reason. The texts come from small helpers that read a container status. The ready
 * count serves as the accessible label of the whole row, and is exported for use as plain text
 * elsewhere.
 */
import type { ContainerStatus } from "kubernetes-types/core/v1.d.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import { PodStatusBrick } from "#ui/components/indicators/status-bricks.tsx";
import { TooltipTable } from "#ui/components/tooltips/tooltip-table.tsx";
import { Div } from "#ui/elements/elements.ts";
import { getTooltipProps } from "#ui/elements/plugins/tooltip.tsx";

/** "running, ready" */
export const toStatusDescription = ({ state = {}, ready }: ContainerStatus): string =>
  [...Object.keys(state), ...(ready ? ["ready"] : [])].join(", ");

/**
 * A running container has neither reason, so the tooltip falls back to "-".
 */
const getReason = ({ state }: ContainerStatus) =>
  state?.waiting?.reason ?? state?.terminated?.reason;

/** How many of the regular containers are ready, as kubectl has it: "1/2" */
export const getReadyText = (pod: Pod): string => {
  // Ready ones are counted among the statuses, but the total comes from the containers themselves.
  // A pod with two containers and no statuses yet is therefore "0/2", not "0/0".
  const ready = pod.getContainerStatuses(false).filter((status) => status.ready);

  return `${ready.length}/${pod.getContainers().length}`;
};

/** A brick for each container of a pod, in the colour of its state. */
export const ContainerBricks = ({ pod }: { readonly pod: Pod }) => (
  <Div $flex={{ gap: "4xs" }} role="img" aria-label={getReadyText(pod)}>
    {pod.getContainerStatuses().map((status) => (
      <PodStatusBrick
        key={status.name}
        pod={pod}
        container={status.name}
        $tooltip={getTooltipProps({
          Content: TooltipTable,
          contentProps: {
            title: status.name,
            data: [
              ["Status", toStatusDescription(status)],
              ["Reason", getReason(status) ?? "-"],
            ],
          },
        })}
      />
    ))}
  </Div>
);
