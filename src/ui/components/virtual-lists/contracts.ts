import type { useVirtualizer } from "@tanstack/react-virtual";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";

/**
 * A hook that tells which items of a long list have to be drawn:
 *
 *     const virtualizer = useInject(useVirtualizerInjectionToken)({
 *       count: nodes.length,
 *       getScrollElement: () => list.current,
 *       estimateSize: () => 24,
 *     });
 */
export const useVirtualizerInjectionToken =
  getServiceInjectionToken<typeof useVirtualizer>("use-virtualizer");
