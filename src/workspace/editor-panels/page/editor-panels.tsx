/*
 * Renders the text editor and the diff editor of a tab, with the search toggle, the status display
 * and the styles that belong to them. Both editors sit in one wrapper, which turns a save callback
 * into the data of a shortcut scope; the shortcut then calls the data that it is given. A text
 * comes down as a value and goes up through the change callback, and the text editor remembers
 * what it last reported, to tell a change from outside from its own echo. The search button
 * reaches the editor through a ref alone, and so follows the state of the search by subscription.
 */
import { pickBy, throttle } from "es-toolkit";
import { type ReactNode, use, useEffect, useRef, useState } from "react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import type { EditorHandle } from "#ui/components/code-editor/contracts.ts";
import type { EditorOptions } from "#ui/components/code-editor/editor-options.ts";
import { MonacoDiffEditor } from "#ui/components/code-editor/monaco-diff-editor.tsx";
import { MonacoEditor } from "#ui/components/code-editor/monaco-editor.tsx";
import { replaceText } from "#ui/components/code-editor/text-models.ts";
import { ErrorOutlineIcon, SearchIcon } from "#ui/components/icons/named-icons.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import {
  getBindingInjectionToken,
  keyboardMouseShortcutInjectionToken,
} from "#ui/components/shortcuts/contracts.ts";
import { KeyboardMouseShortcutScope } from "#ui/components/shortcuts/scope.tsx";
import { ToolbarToggleButton } from "#ui/components/toolbar/toolbar-buttons.tsx";
import { Div } from "#ui/elements/elements.ts";
import {
  dockTabShownElsewhereContext,
  dockTabTakesFocusContext,
  onResizeInjectionToken,
} from "#workspace/dock/contracts.ts";
import {
  DiffEditorPanel,
  type DiffEditorPanelProps,
  EditorPanel,
  type EditorPanelProps,
  EditorSearchButton,
  EditorStatus,
  savingScope,
} from "../contracts.ts";

export const saveShortcutInjectable = getInjectable({
  id: "save-text-of-editor-shortcut",
  injectionToken: keyboardMouseShortcutInjectionToken,
  instantiate: (di) => ({
    scope: savingScope,
    binding: di.inject(getBindingInjectionToken)({
      darwin: { command: true, shift: false, code: "KeyS" },
      linuxOrWindows: { ctrl: true, shift: false, alt: false, code: "KeyS" },
    }),
    // The scope's `data` arrives here as `save`. The cast holds only while whoever opens a
    // `savingScope` gives it a function that needs no arguments.
    invoke: (save) => (save as () => unknown)(),
  }),
});

/**
 * At run time `props` holds more than its type says: the panels below spread the rest of their
 * props into it, and of those only what `getTestAttributes` keeps reaches the element.
 */
const Panel = ({
  className,
  onSave,
  children,
  ...props
}: Pick<EditorPanelProps, "className" | "onSave"> & { readonly children: ReactNode }) => {
  const panel = (
    <Div $className={["EditorPanel", className]} {...getTestAttributes(props)}>
      {children}
    </Div>
  );

  // Without `onSave` no scope is opened here. Changing between the two cases changes the root of
  // the tree, so React would then mount the editor anew.
  return onSave ? (
    <KeyboardMouseShortcutScope id={savingScope} data={onSave}>
      {panel}
    </KeyboardMouseShortcutScope>
  ) : (
    panel
  );
};

/** More often the editor need not take the focus while a dock is resized, in milliseconds. */
const focusInterval = 250;

/**
 * The pattern is anchored at both ends: `data-notes-test` is kept, while `data-notes` and
 * `notes-test` are dropped.
 */
const getTestAttributes = (props: object) =>
  pickBy(props as Record<string, unknown>, (_, name) => /^data-.*-test$/.test(name));

const panelOptions: EditorOptions = {
  // The search is at the bottom, so the text need not make room for it at the top.
  find: { addExtraSpaceOnTop: false },
  // Tab indents, until the user presses the editor's own Control and M.
  tabFocusMode: false,
};

export const editorPanelInjectable = getInjectableComponent<EditorPanelProps>({
  id: "editor-panel",
  injectionToken: EditorPanel,
  Component: ({ tabId, dockId, value, onChange, onError, ref, ...props }) => {
    const onResize = useInject(onResizeInjectionToken, dockId);
    const shownElsewhere = use(dockTabShownElsewhereContext);
    const takesFocus = use(dockTabTakesFocusContext);
    const own = useRef<EditorHandle>(null);
    // The caller's ref wins, so that a toolbar outside can hold the same handle. The own ref
    // serves the effect below when none is given.
    const editor = ref ?? own;
    const typed = useRef<string>(undefined);

    // Others can change the text, too: by a template, say.
    useEffect(() => {
      // Once the user has typed `ab`, both sides are `ab` and nothing is written. If a template
      // then makes the value `xyz`, the two differ and the text is replaced. Before any typing the
      // ref is undefined, so the first value is written as well.
      if (value !== typed.current) {
        replaceText(tabId, value);
      }
    }, [tabId, value]);

    useEffect(() => {
      // In either case no listener is registered, and a resize leaves the focus where it is.
      if (shownElsewhere || !takesFocus) {
        return;
      }

      // Dragging can report many sizes in a row. The first call runs at once, later ones at most
      // once in each interval, and a trailing one follows the last.
      const focus = throttle(() => {
        // What the user types into a field elsewhere must not land in the text.
        const isFocusLost = document.activeElement === document.body;

        // The body is the active element when nothing else is, for example after the focused
        // element has left the document. A window without the focus is left alone, too.
        if (document.hasFocus() && isFocusLost) {
          editor.current?.focus();
        }
      }, focusInterval);
      const stop = onResize(focus);

      return () => {
        stop();
        // A trailing call may still be waiting. Without this it could run after the cleanup, up to
        // 250 milliseconds later.
        focus.cancel();
      };
    }, [onResize, shownElsewhere, takesFocus, editor]);

    return (
      <Panel {...props}>
        <MonacoEditor
          key={tabId}
          ref={editor}
          id={tabId}
          value={value}
          onChange={(text) => {
            // Noted before the parent hears of it: when the same text comes back as `value`, the
            // effect above has to find it equal, or it would write the user's own typing into the
            // editor again.
            typed.current = text;
            onChange(text);
          }}
          onError={onError}
          autoFocus={takesFocus}
          options={panelOptions}
          style={{ height: "100%" }}
        />
      </Panel>
    );
  },
});

export const diffEditorPanelInjectable = getInjectableComponent<DiffEditorPanelProps>({
  id: "diff-editor-panel",
  injectionToken: DiffEditorPanel,
  // The ref is spread in only if there is one, so that the prop is otherwise absent and not
  // undefined. Both texts are passed straight down, without the resize and replacement effects of
  // the text panel.
  Component: ({ tabId, ref, original, modified, onChange, onError, ...props }) => (
    <Panel {...props}>
      <MonacoDiffEditor
        key={tabId}
        {...(ref && { ref })}
        id={tabId}
        original={original}
        modified={modified}
        onChange={onChange}
        onError={onError}
        options={panelOptions}
        style={{ height: "100%" }}
      />
    </Panel>
  ),
});

/**
 * The part of Monaco's find contribution that is used below. It is looked up by a string, so this
 * shape is asserted and not checked: a mismatch would show only at run time.
 */
type FindController = {
  readonly getState: () => {
    readonly isRevealed: boolean;
    readonly onFindReplaceStateChange: (listener: () => void) => { readonly dispose: () => void };
  };
};

export const editorSearchButtonInjectable = getInjectableComponent({
  id: "editor-search-button",
  injectionToken: EditorSearchButton,
  Component: ({ monacoEditorRef }) => {
    const [isShown, setIsShown] = useState(false);

    const toggle = () => {
      // Read at the click, since setting a ref causes no render. Without an editor, the calls
      // below do nothing.
      const editor = monacoEditorRef.current;
      const controller = editor?.getContribution("editor.contrib.findController") as
        | FindController
        | null
        | undefined;
      // The user can also close the search in the editor.
      const state = controller?.getState();
      // Subscribed before the search is opened or closed further down, so that the change which
      // this causes is heard, too.
      const subscription = state?.onFindReplaceStateChange(() => {
        setIsShown(state.isRevealed);

        if (!state.isRevealed) {
          subscription?.dispose();
        }
      });

      // Neither branch sets `isShown`. They only ask the editor, and the listener above reports
      // what came of it.
      if (isShown) {
        editor?.trigger("keyboard", "closeFindWidget");
      } else {
        void editor?.getAction("actions.find")?.run();
      }
    };

    return (
      <ToolbarToggleButton
        Icon={SearchIcon}
        active={isShown}
        $tooltip="Search"
        aria-label="Search"
        $onClick={toggle}
      />
    );
  },
});

export const editorStatusInjectable = getInjectableComponent({
  id: "editor-status",
  injectionToken: EditorStatus,
  // Waiting wins over an error, so an earlier failure is hidden while the next attempt runs. With
  // neither, the element stays but is empty: assistive technology announces changes within a
  // `status` region that is already there.
  Component: ({ waiting, submittingMessage, submittingTestId, error, className }) => (
    <Div $flex={{ verticalAlign: "center", gap: "xs" }} $className={className} role="status">
      {waiting ? (
        <>
          <Spinner data-testid={submittingTestId} /> {submittingMessage}
        </>
      ) : (
        error && (
          <ErrorOutlineIcon $size="l" $color="critical" $tooltip={error} aria-label={error} />
        )
      )}
    </Div>
  ),
});

/**
 * `min-height: 0` lets the panel shrink below the height of its content, as a flex item otherwise
 * would not. With `left` and `right` both set and an automatic width, the search stretches across
 * the editor. The layer around it lets clicks through to the text, and only its children take
 * them.
 */
export const editorPanelStylesheet = asStylesheet({
  id: "workspace/editor-panels",
  css: `
.EditorPanel {
  flex: 1;
  min-height: 0;

  /* The search is placed in this, which has no height by itself. */
  .overlayWidgets { height: 100%; pointer-events: none; }
  .overlayWidgets > * { pointer-events: auto; }

  /* At the bottom, it covers nothing that it finds: the editor keeps some lines after that in view. */
  .find-widget {
    top: auto !important;
    right: 18px !important;
    bottom: 0;
    left: 4px !important;
    width: auto !important;
    max-width: none !important;
    transform: none !important;

    /* It takes the focus before it is visible. */
    &:not(.visible) { opacity: 0; pointer-events: none; }
    .monaco-sash { display: none; }
    .matchesCount { color: inherit !important; }
  }
}
`,
});
