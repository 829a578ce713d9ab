import { observer } from "mobx-react";
import type { ComponentProps } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { Div } from "#ui/elements/elements.ts";

type DivProps = ComponentProps<typeof Div>;

/** A small block whose colour tells a status, or marks a legend. */
export const StatusBrick = (props: DivProps) => (
  <Div $block="inline" $size="xs" $backgroundColor="success" {...props} />
);

type ContainerStatus = {
  readonly name: string;
  readonly ready: boolean;
  readonly state?: object | undefined;
};

/** What this needs of a pod. */
type PodWithContainers = {
  /** Those of the regular containers, and then those of the init containers. */
  readonly getContainerStatuses: () => readonly ContainerStatus[];
  readonly status?:
    | { readonly ephemeralContainerStatuses?: readonly ContainerStatus[] | undefined }
    | undefined;
};

export type PodStatusBrickProps = DivProps & {
  readonly pod: PodWithContainers;
  readonly container: string;
};

/** The state that a container of a pod is in. */
export const PodStatusBrick = observer(
  ({ pod, container, $className, ...props }: PodStatusBrickProps) => {
    const status = [
      ...pod.getContainerStatuses(),
      ...(pod.status?.ephemeralContainerStatuses ?? []),
    ].find(({ name }) => name === container);

    return (
      <Div
        $block="inline"
        $size="xs"
        $flexChild="fixed"
        {...props}
        $className={[
          "PodStatusBrick",
          Object.keys(status?.state ?? {}),
          { ready: status?.ready },
          $className,
        ]}
      />
    );
  },
);

export const podStatusBrickStylesheet = asStylesheet({
  id: "ui/components/indicators/pod-status-brick.css",
  css: `
@layer components {
  .PodStatusBrick {
    border-radius: 1px;

    &.running { border: 1px solid var(--colorWarning); background: rgb(255 152 0 / calc(160 / 255)); }
    &.running.ready { border: 0; background: #49c54e; }
    &.waiting { border: 1px solid var(--colorWarning); background: rgb(255 152 0 / calc(144 / 255)); }
    &.terminated { background: var(--colorTerminated); }
  }
}
`,
});
