import { runInAction } from "mobx";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { runAllTestUtilityRunnables } from "#core/container/substitutes.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import { getMessageBridgeFake } from "./message-bridge.ts";

type Options = {
  /** Without it, nobody hears the container's messages nor answers its requests. */
  readonly useMessagingBridge?: boolean;
  readonly additionalFeatures?: readonly Feature[];
};

const getFilledContainer = (
  id: string,
  additionalFeatures: readonly Feature[],
  involveInBridge: ((di: Container) => void) | undefined,
) => {
  const di = createContainer(id);
  runInAction(() =>
    registerFeature(di, ...new Set([applicationFeature, fsFeature, ...additionalFeatures])),
  );
  involveInBridge?.(di);
  runAllTestUtilityRunnables(di);

  return di;
};

/**
 * A container like that of the main process, where every feature's substitutes are in place:
 *
 *     const di = getMainDiForUnitTesting({ additionalFeatures: [notesFeatureForMain] });
 */
export const getMainDiForUnitTesting = ({
  useMessagingBridge = true,
  additionalFeatures = [],
}: Options = {}): Container =>
  getFilledContainer(
    "main",
    additionalFeatures,
    useMessagingBridge ? getMessageBridgeFake().involveMainLikeDi : undefined,
  );

/** The same for a window. It is alone: `getApplicationStubForTesting` gives it a main process. */
export const getRendererDiForUnitTesting = ({
  useMessagingBridge = true,
  additionalFeatures = [],
}: Options = {}): Container =>
  getFilledContainer(
    "renderer",
    additionalFeatures,
    useMessagingBridge ? getMessageBridgeFake().involveRendererLikeDi : undefined,
  );
