import { getServiceInjectionToken } from "#core/container/injection-token.ts";

type UseCopy = (getText: () => string) => readonly [isCopied: boolean, copy: () => void];

/**
 * A hook for buttons that copy something, and say so for a moment:
 *
 *     const [isCopied, copy] = useInject(useCopyInjectionToken)(() => pod.getName());
 */
export const useCopyInjectionToken = getServiceInjectionToken<UseCopy>("use-copy");
