/*
 * Checks in a browser that an object shows the warnings contributed for its own version and kind,
 * and that an object without any shows nothing. Three icons are rendered side by side while
 * warnings for two versions of one kind are registered, so a mix-up of versions would show as a
 * wrong text.
 */
import { expect, it } from "vitest";
import { page } from "vitest/browser";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { kubeObjectStoreLifecycle } from "#kube/stores/contracts.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { kubeObjectStatusTextInjectionToken } from "../contracts.ts";
import { kubeObjectStatusIconFeature } from "./feature.ts";
import { KubeObjectStatusIcon } from "./status-icon.tsx";

const getWarning = (apiVersion: string, text: string) =>
  getInjectable({
    id: text,
    injectionToken: kubeObjectStatusTextInjectionToken.for(apiVersion).for("Widget"),
    lifecycle: kubeObjectStoreLifecycle,
    // Contributed as a promise, which the token allows, so the icon has to cope with warnings that
    // arrive after the first render. An object of another name gets undefined, meaning that it is
    // well.
    instantiate: async () => (object: KubeObject) =>
      object.getName() === "broken" ? { text } : undefined,
  });

it("warns of an object by what was contributed for its version and kind", async () => {
  // The name and version label a region around the icon, since the buttons themselves are all
  // named alike.
  const show = (name: string, apiVersion: string) => {
    const metadata = { name, uid: name, resourceVersion: "1", selfLink: "" };
    const object = new KubeObject({ apiVersion, kind: "Widget", metadata });

    return (
      <section aria-label={`${name} ${apiVersion}`}>
        <KubeObjectStatusIcon object={object} clusterId="some-cluster" tabId="some-tab" />
      </section>
    );
  };
  await renderElements(
    <>
      {show("broken", "shop/v1")}
      {show("broken", "shop/v1beta1")}
      {show("sound", "shop/v1")}
    </>,
    iconFeature,
    kubeObjectStatusIconFeature,
    getFeature({
      id: "warnings",
      register: (di) =>
        di.register(getWarning("shop/v1", "Torn"), getWarning("shop/v1beta1", "Torn before")),
    }),
  );

  for (const [version, text] of [
    ["shop/v1", "Torn."],
    ["shop/v1beta1", "Torn before."],
  ]) {
    // Needs the exact name, because "broken shop/v1" is also the beginning of "broken
    // shop/v1beta1" and would match both regions.
    await page
      .getByRole("region", { name: `broken ${version}`, exact: true })
      .getByRole("button")
      .click();
    // The contributed text is "Torn" without a full stop. The one expected here is added by the
    // dialog.
    await expect.element(page.getByRole("listitem")).toHaveTextContent(text ?? "");
    // Closed before the next round, so that the search for a list item finds the one of the dialog
    // just opened.
    await page.getByRole("button", { name: "Close" }).click();
  }

  // Stands last for a reason: by now the warnings of this version have arrived and were shown, so
  // an empty region means that there is nothing to warn of, not that the contribution is still
  // loading.
  await expect.element(page.getByRole("region", { name: "sound shop/v1" })).toBeEmptyDOMElement();
});
