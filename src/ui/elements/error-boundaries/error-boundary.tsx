/*
 * Catches what fails to render below it and shows an error page with the stacks, the owners of the
 * error and what they offer to do. A failure passes through the state twice: first the bare error,
 * so that something can be drawn, then the error with its component stack. Only after the second
 * step do the owner parts render; they share one cached promise per error, and the first to ask
 * for it also sends the telemetry and starts the notification. Clearing the state renders the
 * children again.
 */
import { Component, type ErrorInfo, type ReactNode, Suspense, use } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { requestRestartOfAppInSafeModeInjectionToken } from "#core/desktop-operations/contracts.ts";
import { tellOfFailureInjectionToken } from "#core/failures/contracts.ts";
import { buildSettingInjectionToken, isSafeModeInjectionToken } from "#core/platform/contracts.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { sendErrorTelemetryEventInjectionToken } from "#core/telemetry/contracts.ts";
import { getReadableText } from "#core/utilities/texts/readable-colors.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { Button } from "#ui/components/buttons/button.tsx";
import { answersOfOwnersOfErrorInjectable, type OwnerNotice } from "./tell-of-failure.tsx";

/**
 * Wraps the thrown value, so that even a thrown null or undefined counts as caught when the state
 * is tested for truth.
 */
type Caught = {
  readonly error: unknown;
  /** The name of the component that failed, as far as it tells the user something. */
  readonly failedComponent?: string | undefined;
};

export const reportErrorOnErrorPageInjectable = make(
  "report-error-on-error-page",
  (di) => async (error: unknown) => {
    // One after another: each sender is awaited before the next one starts.
    for (const send of di.injectMany(sendErrorTelemetryEventInjectionToken)) {
      await send(error, { name: "window", action: "error-page", userInteraction: false });
    }
  },
);

/** The owner of a caught error. However often it is asked for one, the error is reported and told once. */
export const ownershipsOfErrorInjectable = make("ownerships-of-error", (di) => {
  const getAnswers = di.inject(answersOfOwnersOfErrorInjectable);
  const report = di.inject(reportErrorOnErrorPageInjectable);
  const tellOfFailure = di.inject(tellOfFailureInjectionToken);
  // Holds the promise for as long as the error itself lives. The components read it with use,
  // which needs the same promise on each render; a new one each time would suspend them again and
  // again.
  const answers = new WeakMap<object, Promise<OwnerNotice[]>>();

  // Starts all three without waiting. The owners are asked here for the page, and once more by
  // tellOfFailure for the notification, each time with another uiOrigin.
  const ask = ({ error, failedComponent }: Caught) => {
    void report(error);
    const notices = getAnswers(error, { uiOrigin: "error-page" });
    // With PodList and the extension Flux, the sentence reads: The component "PodList" of the
    // extension "Flux" failed to render, and an error is shown in its place.
    const subject = failedComponent ? `The component "${failedComponent}"` : "Something";
    tellOfFailure(error, {
      id: "error-page",
      whatFailed: (owner) =>
        `${subject} of ${owner} failed to render, and an error is shown in its place.`,
    });

    return notices;
  };

  return (caught: Caught): Promise<OwnerNotice[]> => {
    // A WeakMap takes no strings or numbers as keys. For such a thrown value the Caught object
    // stands in, which works because both owner parts get the same one from the state.
    const key = isObject(caught.error) ? caught.error : caught;
    const notices = answers.get(key) ?? ask(caught);
    answers.set(key, notices);

    return notices;
  };
});

/** The name in the first frame of a component stack: `at PodList (http://…)`. */
const failedComponentIn = (componentStack: string) => {
  // Without the m flag only the first frame is looked at. A frame such as "at div (<anonymous>)"
  // is refused, and so is one that has a location but no name.
  const name = /^\s*at (\S+) \((?!<anonymous>\))/.exec(componentStack)?.[1];

  // Only a plain identifier is worth showing: "PodList" passes, while "Object.render" fails
  // because of its dot and gives undefined.
  return name && name !== "eval" && /^[\p{L}_$][\p{L}\d_$]*$/u.test(name) ? name : undefined;
};

type State = {
  readonly caught?: Caught | undefined;
  /**
   * Set only once componentDidCatch has run, which tells the page that the failed component has
   * been looked for.
   */
  readonly errorInfo?: ErrorInfo | undefined;
};

type ErrorBoundaryProps = {
  /** Shown while the area waits for something: nothing unless given. */
  readonly fallback?: ReactNode;
  readonly children?: ReactNode;
};

/** Shows an error page in the place of an area that failed to render, such as the content of a tab. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, State> {
  override readonly state: State = {};

  /**
   * React calls this while rendering, before the component stack is known, so failedComponent is
   * still missing here.
   */
  static readonly getDerivedStateFromError = (error: unknown): State => ({ caught: { error } });

  override componentDidCatch(error: unknown, errorInfo: ErrorInfo) {
    const failedComponent = failedComponentIn(errorInfo.componentStack ?? "");
    // Replaces the first Caught object. Nobody has asked for owners with that one, since the page
    // waits for errorInfo, so even a thrown string is reported only once.
    this.setState({ caught: { error, failedComponent }, errorInfo });
    console.error(error, errorInfo);
  }

  /**
   * Both fields must go. An errorInfo left behind would let the next failure ask for its owners
   * before its own component stack has arrived. As an arrow function it keeps its this when handed
   * to a button.
   */
  readonly clear = (): void => this.setState({ caught: undefined, errorInfo: undefined });

  override render() {
    const { caught, errorInfo } = this.state;

    return caught ? (
      <ErrorPage caught={caught} errorInfo={errorInfo} clear={this.clear} />
    ) : (
      <Suspense fallback={this.props.fallback}>{this.props.children}</Suspense>
    );
  }
}

const Link = ({ href, children }: { readonly href: string; readonly children: string }) => (
  <a href={href} target="_blank" rel="noreferrer">
    {children}
  </a>
);

/** Where users report what goes wrong, as far as this build knows such places. */
const PlacesToReport = () => {
  // Either setting may be missing: with both, the links are joined by "or on"; with one, only that
  // link is shown; with none, the whole paragraph is left out.
  const forum = useInject(buildSettingInjectionToken, "OSTREL_FORUM");
  const issueTracker = useInject(buildSettingInjectionToken, "OSTREL_ISSUE_TRACKER");

  return (
    (forum || issueTracker) && (
      <p>
        To help us improve the product please report bugs on{" "}
        {forum && <Link href={forum}>Ostrel Forums</Link>}
        {forum && issueTracker && " or on "}
        {issueTracker && (
          <>
            our <Link href={issueTracker}>Github</Link> issues tracker
          </>
        )}
        .
      </p>
    )
  );
};

/**
 * The owner parts have Suspense boundaries of their own, so the stacks and the Clear Error button
 * are there while the owners are still being asked.
 */
const ErrorPage = ({
  caught,
  errorInfo,
  clear,
}: {
  readonly caught: Caught;
  readonly errorInfo: ErrorInfo | undefined;
  readonly clear: () => void;
}) => {
  const { error } = caught;
  // Anything can be thrown: the string "No pods" is shown as it is, and an Error without a stack
  // by its message.
  const stack = error instanceof Error ? (error.stack ?? error.message) : String(error);

  return (
    <div className="ErrorBoundary" role="alert">
      <PlacesToReport />
      {errorInfo && (
        <Suspense>
          <Owners caught={caught} />
        </Suspense>
      )}
      <div className="wrapper">
        <pre>
          <p>Component stack:</p>
          {errorInfo?.componentStack?.trimStart()}
        </pre>
        <pre>
          <p>Error stack:</p>
          {stack.trimStart()}
        </pre>
      </div>
      <div className="actions">
        <Button primary label="Clear Error" onClick={clear} />
        {errorInfo && (
          <Suspense>
            <OwnerActions caught={caught} clear={clear} />
          </Suspense>
        )}
        <RestartInSafeModeButton />
      </div>
    </div>
  );
};

/**
 * Suspends until the owners have answered. An error that nobody owns leaves this empty.
 */
const Owners = ({ caught }: { readonly caught: Caught }) =>
  use(useInject(ownershipsOfErrorInjectable)(caught)).map(({ owner }) => (
    <p key={owner}>This happened in {owner}.</p>
  ));

/**
 * Reads the same promise as Owners, so the buttons belong to the owners named above. Each action
 * gets clear and calls it only if it ends the error.
 */
const OwnerActions = ({ caught, clear }: { readonly caught: Caught; readonly clear: () => void }) =>
  use(useInject(ownershipsOfErrorInjectable)(caught)).flatMap(({ owner, actions }) =>
    actions.map(({ id, label, run }) => (
      <Button key={`${owner} ${id}`} label={label} onClick={() => void run(clear)} />
    )),
  );

/**
 * Shows nothing when the app already runs in safe mode, as a restart would change nothing then.
 */
const RestartInSafeModeButton = () => {
  const isSafeMode = useInject(isSafeModeInjectionToken);
  const restart = useInject(requestRestartOfAppInSafeModeInjectionToken);

  return isSafeMode ? null : (
    <Button
      label="Restart in Safe Mode"
      $tooltip="Safe mode disables extensions in order to recover from fatal errors, so that the misbehaving extension can be fixed, disabled or uninstalled manually."
      onClick={() => restart({ uiOrigin: "error-page" })}
    />
  );
};

/**
 * The two stacks stand side by side from an inner width of 48.5rem (24 + 0.5 + 24) and below each
 * other when it is narrower. The min with 100% keeps a column from sticking out of an area under
 * 24rem.
 */
export const errorBoundaryStylesheet = asStylesheet({
  id: "ui/elements/error-boundaries/error-boundary.css",
  css: `
.ErrorBoundary {
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
  height: 100%;
  overflow: auto;
  padding: var(--padding);
  overflow-wrap: anywhere;

  a { color: ${getReadableText("var(--colorInfo)")}; }

  > .wrapper {
    display: grid;
    flex: 1;
    grid-template-columns: repeat(auto-fit, minmax(min(24rem, 100%), 1fr));
    gap: 0.5rem;
    min-height: 12rem;

    > pre {
      overflow: auto;
      border: 0.5rem solid var(--borderFaintColor);
      background: var(--contentColor);
      color: var(--textColorSecondary);
      white-space: pre-wrap;

      > p { color: var(--textColorAccent); }
    }
  }

  > .actions { display: flex; flex: none; flex-wrap: wrap; gap: 1rem; }
}
`,
});
