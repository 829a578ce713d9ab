/*
 * Shows the icon of a cluster with buttons to upload an image, pick a colour or go back to the
 * default. The work is done by the choices injected for the cluster; this block only connects them
 * to buttons.
 */
import { observer } from "mobx-react";
import { ClusterIcon, iconChoicesInjectionToken } from "#catalog/clusters/page/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { Setting } from "#ui/components/layout/setting.tsx";
import { Div } from "#ui/elements/elements.ts";
import { getSettingsBlockInjectable } from "./sections.ts";

const Icon = observer(({ clusterId }: { readonly clusterId: string }) => {
  // The functions are taken off their object, so they have to work without "this". isChosen is
  // read during the render, which enables the reset as soon as there is something to reset.
  const { upload, pickColour, reset, isChosen } = useInject(iconChoicesInjectionToken, clusterId);

  return (
    <Setting title="Icon">
      <Div $flex={{ verticalAlign: "center", gap: "xs", wrap: true }}>
        <ClusterIcon clusterId={clusterId} $size="4xl" $margin={{ right: "xs" }} />
        <PlainButton $onClick={upload}>Upload Image…</PlainButton>
        <PlainButton $onClick={({ cursor }) => pickColour(cursor)}>Pick Color…</PlainButton>
        <PlainButton $enabled={isChosen.get()} $onClick={reset}>
          Reset
        </PlainButton>
      </Div>
    </Setting>
  );
});

export const iconBlockInjectable = getSettingsBlockInjectable({
  id: "icon",
  parentId: "general",
  orderNumber: 20,
  Component: Icon,
});
