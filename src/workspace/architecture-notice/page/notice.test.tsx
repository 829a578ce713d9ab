/*
 * Runs the architecture notice in a fake application and follows it from showing up to being
 * dismissed. Each case calls start, which fakes the platform, the settings, telemetry and the
 * browser, and hands back the means to count notices and click buttons. Whether the application is
 * translated is the one thing that differs between the cases.
 */
import { expect, it, vi } from "vitest";
import {
  openLinkInBrowserInjectionToken,
  usingArm64TranslationInjectionToken,
} from "#core/desktop-operations/contracts.ts";
import {
  buildSettingInjectionToken,
  isMacInjectable,
  normalizedPlatformArchitectureInjectable,
} from "#core/platform/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { getApplicationFakeForBusinessFeature } from "#testing/application-fakes.ts";
import { substitute } from "#testing/overrides.ts";
import { act } from "#testing/page/act.ts";
import { architectureMismatchModalFeature } from "./feature.ts";

const start = async (isTranslated: boolean) => {
  const { di, discover, getRendered, startApplication } = getApplicationFakeForBusinessFeature({
    feature: architectureMismatchModalFeature,
  });
  const tellTelemetry = vi.fn();
  const openLink = vi.fn(async () => {});
  // The overrides have to come before startApplication, because the notice reads the platform and
  // the download page once, when its visibility state is created.
  di.override(isMacInjectable, () => true);
  di.override(normalizedPlatformArchitectureInjectable, () => "x64");
  di.override(usingArm64TranslationInjectionToken, () => async () => isTranslated);
  di.override(tellTelemetryInjectionToken, () => tellTelemetry);
  di.override(openLinkInBrowserInjectionToken, () => openLink);
  substitute(di, buildSettingInjectionToken, "https://ostrel.example/download");
  await startApplication();

  return {
    // Counts the notices in the page, so 0 means hidden and 1 means shown once.
    countNotices: () => discover.queryAllElements("architecture-mismatch-modal").discovered.length,
    click: (label: string) => act(() => getRendered()?.getByText(label).click()),
    tellTelemetry,
    openLink,
  };
};

it("recommends the native build to users of a translated one, until they dismiss it", async () => {
  const { countNotices, click, tellTelemetry, openLink } = await start(true);
  expect(countNotices()).toBe(1);

  await click("Open Website");
  await vi.waitFor(() => expect(openLink).toHaveBeenCalledOnce());
  // Opening the website leaves the notice up, and only the dismissal below takes it away.
  expect(countNotices()).toBe(1);

  await click("Dismiss");
  await vi.waitFor(() => expect(countNotices()).toBe(0));
  // toMatchObject compares just the fields written here, in the order of the calls, so the name of
  // the event may change without failing this.
  expect(tellTelemetry.mock.calls).toMatchObject([
    [{ action: "clicked_download" }],
    [{ action: "dismiss", params: { architectureContext: "x64" } }],
  ]);
});

it("leaves users of the native build alone", async () => {
  // It is still a Mac with a download page, so the answer about translation alone keeps the count
  // at 0.
  const { countNotices } = await start(false);
  expect(countNotices()).toBe(0);
});
