/*
 * Derives two values and one action from preferences that are kept elsewhere, and stores nothing
 * itself. Each injectable fetches the box it depends on when it is instantiated, and hands on
 * either the box, a computed value or a function that sets it.
 */
import { computed, runInAction } from "mobx";
import { getInjectable, provide } from "#core/container/injectable.ts";
import {
  allowUntrustedCAsInjectable,
  allowUntrustedCAsUserPreferenceInjectionToken,
  colorThemeDefaultConfig,
  colorThemeInjectable,
  downloadMirrorInjectable,
  downloadMirrorUrlInjectable,
  resetThemeInjectable,
} from "./contracts.ts";

export const allowUntrustedCAsUserPreference = provide(
  allowUntrustedCAsUserPreferenceInjectionToken,
  (di) => di.inject(allowUntrustedCAsInjectable),
);

const defaultMirror = "https://dl.k8s.io/release";
const mirrors = new Map([["china", "https://mirror.azure.cn/kubernetes/kubectl"]]);

export const downloadMirrorUrl = getInjectable({
  id: "download-mirror-url",
  injectionToken: downloadMirrorUrlInjectable,
  instantiate: (di) => {
    const mirror = di.inject(downloadMirrorInjectable);

    // The box is read inside computed, so the address follows later changes. A key that the map
    // lacks gives the default mirror.
    return computed(() => mirrors.get(mirror.get()) ?? defaultMirror);
  },
});

export const resetTheme = getInjectable({
  id: "reset-theme",
  injectionToken: resetThemeInjectable,
  instantiate: (di) => {
    const colorTheme = di.inject(colorThemeInjectable);

    return () => runInAction(() => colorTheme.set(colorThemeDefaultConfig));
  },
});
