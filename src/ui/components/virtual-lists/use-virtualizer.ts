/*
 * Binds the token to TanStack's hook itself, uncalled, so that components call it while rendering.
 */
import { useVirtualizer } from "@tanstack/react-virtual";
import { provide } from "#core/container/injectable.ts";
import { useVirtualizerInjectionToken } from "./contracts.ts";

export const useVirtualizerInjectable = provide(useVirtualizerInjectionToken, () => useVirtualizer);
