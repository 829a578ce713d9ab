import { useVirtualizer } from "@tanstack/react-virtual";
import { getInjectable } from "#core/container/injectable.ts";
import { useVirtualizerInjectionToken } from "./contracts.ts";

export const useVirtualizerInjectable = getInjectable({
  id: "use-virtualizer",
  injectionToken: useVirtualizerInjectionToken,
  instantiate: () => useVirtualizer,
});
