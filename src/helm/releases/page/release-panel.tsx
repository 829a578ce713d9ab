import type { DetailsPanelPartProps } from "#resources/details/panels/contracts.ts";
import { getDetailsPanelKindInjectableBunch } from "#resources/details/panels/contracts.ts";
import type { SelectedHelmRelease } from "../contracts.ts";
import { helmReleasePanelKind } from "./shown-release.ts";

type PartProps = DetailsPanelPartProps<SelectedHelmRelease>;

export const helmReleasePanel = getDetailsPanelKindInjectableBunch<SelectedHelmRelease>({
  kind: helmReleasePanelKind,
  Title: ({ params }: PartProps) => `Helm Release: ${params.name}`,
  Toolbar: () => null,
  Content: ({ params }: PartProps) => params.namespace,
});
