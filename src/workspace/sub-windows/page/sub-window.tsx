/*
 * Draws the whole of a sub-window: a bar of controls and, below it, the content registered for the
 * window's kind. The frame first needs the window's descriptor, and a loading view stands in while
 * that is pending. The content is then looked up reactively by kind, so it appears as soon as it
 * is registered. Without content, either the loading view or a notice is shown, and content that
 * throws is logged and replaced by a notice.
 */
import { observer } from "mobx-react";
import { type ReactNode, Suspense } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { computedInjectMaybeInjectionToken } from "#core/container/reactive/computed-inject-maybe.ts";
import { subWindowOnly } from "#core/container/window-only.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { isLoadingWhatSubWindowsRenderInjectionToken } from "#shell/sub-windows/contracts.ts";
import {
  parseSubWindowKindId,
  type SubWindowContentProps,
  subWindowContentInjectionToken,
} from "#shell/sub-windows/kinds/contracts.ts";
import { thisSubWindowInjectable } from "#shell/sub-windows/page/contracts.ts";
import { subWindowRefInjectionToken } from "#shell/window-messaging/contracts.ts";
import { SubWindowNotice } from "#ui/components/indicators/sub-window-notice.tsx";
import { Div, Main } from "#ui/elements/elements.ts";
import { FailureBoundary } from "#ui/elements/error-boundaries/failure-boundary.tsx";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";
import { HeaderBar } from "./header-bar.tsx";

/** Looks as the page did before the window was drawn, whose styles it has. */
const Loading = () => <div className="sub-window-loading" role="progressbar" />;

export const SubWindowContentErrorBoundary = ({
  kindId,
  children,
}: {
  readonly kindId: string;
  readonly children: ReactNode;
}) => {
  // Injected while rendering, since a hook can't be called in the failure callback below.
  const logError = useInject(logErrorInjectionToken);

  return (
    <FailureBoundary
      // Another kind is given a new try.
      key={kindId}
      fallback={<Loading />}
      onFailure={(error) =>
        logError(`The content of sub-window kind "${kindId}" failed to render`, error)
      }
      renderFailure={(error) => (
        <SubWindowNotice
          reason={`The content of this window, of kind "${kindId}", failed to render. Not everything available in the application window is available in a sub-window.`}
          detail={formatUnknownError(error)}
        />
      )}
    >
      {children}
    </FailureBoundary>
  );
};

const Content = observer(
  ({ kindId, ...props }: SubWindowContentProps & { readonly kindId: string }) => {
    // The id is split into the kind and its scope ids, because content is registered under both.
    const { kind, scopeIds } = parseSubWindowKindId(kindId);
    const isLoading = useInject(isLoadingWhatSubWindowsRenderInjectionToken).get();
    const Component = useInject(computedInjectMaybeInjectionToken)(
      subWindowContentInjectionToken.for(kind).for(scopeIds),
    ).get();

    // Content that is there is shown at once, even if other things are still loading. The loading
    // state matters only without it: true gives the loading view, false the notice that nothing
    // shows this kind.
    if (Component) {
      return (
        <SubWindowContentErrorBoundary kindId={kindId}>
          <Component {...props} />
        </SubWindowContentErrorBoundary>
      );
    }

    return isLoading ? (
      <Loading />
    ) : (
      <SubWindowNotice
        reason={`Nothing here shows windows of kind "${kindId}".`}
        detail="The extension that opened this window may be disabled."
      />
    );
  },
);

/**
 * The header bar is outside the content's error boundary, so a failing content leaves the controls
 * usable. Without a descriptor nothing is drawn.
 */
const Frame = () => {
  const { kindId, id } = useInject(subWindowRefInjectionToken);
  // The descriptor may come as a promise, and the frame then suspends until it is settled.
  const descriptor = useInject(thisSubWindowInjectable);

  return (
    descriptor && (
      <Div $flex={{ direction: "vertical" }}>
        <HeaderBar kindId={kindId} id={id} params={descriptor.params} />
        <Main $flex={{ direction: "vertical" }} $flexChild="shrinkable" $overflow="auto" $relative>
          <Content kindId={kindId} id={id} params={descriptor.params} />
        </Main>
      </Div>
    )
  );
};

/**
 * The Suspense has to be in a parent of the frame: a component that suspends is not caught by a
 * boundary in its own output.
 */
const SubWindow = () => (
  <Suspense fallback={<Loading />}>
    <Frame />
  </Suspense>
);

export const subWindowRootFrameChildInjectable = getInjectable({
  id: "sub-window-root-frame-child",
  injectionToken: reactApplicationChildInjectionToken,
  tags: [subWindowOnly],
  instantiate: () => SubWindow,
});
