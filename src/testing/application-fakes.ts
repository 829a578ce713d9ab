import { pick } from "es-toolkit";
import type { ReactNode } from "react";
import type { Container } from "#core/container/di.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";
import { getApplicationStubForTesting } from "./application-stub.ts";

/**
 * An application for a feature that has one side, or one for each process. `rendererFeature: null` leaves out the
 * window.
 */
export const getApplicationFakeForTechnicalFeature = ({
  mainFeature,
  rendererFeature,
  asyncMessageBridge = false,
}: {
  readonly mainFeature?: Feature;
  readonly rendererFeature?: Feature | null;
  readonly asyncMessageBridge?: boolean;
}) =>
  getApplicationStubForTesting({
    mainFeatures: [mainFeature].filter(isDefined),
    rendererFeatures: rendererFeature === null ? null : [rendererFeature].filter(isDefined),
    asyncMessageBridge,
  });

/** An application for a feature that lives in the window, as users see it. `di` is the window's. */
export const getApplicationFakeForBusinessFeature = ({
  feature,
}: {
  readonly feature: Feature;
}) => {
  const stub = getApplicationStubForTesting({ rendererFeatures: [feature] });

  return {
    di: stub.rendererDi,
    ...pick(stub, [
      "startApplication",
      "restartApplication",
      "quitApplication",
      "getRendered",
      "discover",
      "select",
    ]),
  };
};

/**
 * An application for a component that a feature offers to others:
 *
 *     const { discover, startApplication } = getApplicationFakeForComponent({
 *       feature: avatarFeature,
 *       render: () => <Avatar title="some-cluster" />,
 *     });
 */
export const getApplicationFakeForComponent = ({
  feature,
  render,
}: {
  readonly feature: Feature;
  readonly render: (di: Container) => ReactNode;
}) => {
  const application = getApplicationFakeForBusinessFeature({ feature });

  application.di.register(
    getInjectable({
      id: `application-stub-component-for-${feature.id}`,
      injectionToken: reactApplicationChildInjectionToken,
      instantiate: () => () => render(application.di),
    }),
  );

  return application;
};
