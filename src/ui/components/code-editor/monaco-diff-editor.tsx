/*
 * Shows two texts side by side and keeps the later one in step with its props. Until Monaco is
 * loaded, an empty box stands in the editor's place. Then the editor is created once, gets its two
 * text models, and afterwards takes changed texts, options and tab size through effects. What the
 * user types goes out by `onChange`, and is usually handed back as `modified`.
 */
import type { editor } from "monaco-editor/editor/editor.api.js";
import {
  type CSSProperties,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
} from "react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import type { EditorHandle } from "./contracts.ts";
import { createMonacoDiffEditorInjectable } from "./create-editors.ts";
import {
  type EditorOptions,
  fixedOptions,
  useEditorOptions,
  useOptionUpdates,
  useTabSize,
  useValidation,
} from "./editor-options.ts";
import { getHandle } from "./handle.ts";
import { type Monaco, useMonaco } from "./load-monaco.ts";
import { getOriginalId, getTextModel } from "./text-models.ts";

export type MonacoDiffEditorProps = {
  /**
   * The later text is kept under this id, the original under one derived from it.
   */
  readonly id: string;
  /** Can't be changed by the user. */
  readonly original: string;
  /**
   * Unlike the `value` of `MonacoEditor`, a new one replaces the text that is there.
   */
  readonly modified: string;
  readonly language?: string | undefined;
  readonly options?: EditorOptions | undefined;
  /**
   * Also called when a new `modified` replaces the text, as that changes the model too.
   */
  readonly onChange?: ((modified: string) => void) | undefined;
  readonly onError?: ((error: string) => void) | undefined;
  readonly className?: string | undefined;
  readonly style?: CSSProperties | undefined;
  readonly ref?: Ref<EditorHandle> | undefined;
};

const LoadedDiffEditor = ({
  monaco,
  id,
  original,
  modified,
  language = "yaml",
  className,
  style,
  ref,
  ...props
}: MonacoDiffEditorProps & { readonly monaco: Monaco }) => {
  const createDiffEditor = useInject(createMonacoDiffEditorInjectable);
  const element = useRef<HTMLDivElement>(null);
  const shown = useRef<editor.IStandaloneDiffEditor>(null);
  const originalModel = getTextModel(monaco, getOriginalId(id), original, language);
  // A function, so that `useTabSize` can ask for the text anew when its effect runs again.
  const getModifiedModel = () => getTextModel(monaco, id, modified, language);
  const modifiedModel = getModifiedModel();
  const getOptions = useEditorOptions(props);
  const validate = useValidation(language, props.onError);
  // The listeners below are attached once, with the first props. Through this they reach the
  // callbacks of the latest render.
  const latest = useRef(props);
  latest.current = props;

  useImperativeHandle(ref, () => getHandle(() => shown.current?.getModifiedEditor() ?? null), []);

  useLayoutEffect(() => {
    // `originalEditable` comes last, so no options of the caller can make the original editable.
    const created = createDiffEditor(element.current as HTMLElement, {
      ...fixedOptions,
      ...getOptions(),
      originalEditable: false,
    });
    shown.current = created;

    created.getModifiedEditor().onDidChangeModelContent(() => {
      const text = created.getModifiedEditor().getValue();
      latest.current.onChange?.(text);
      void validate(text);
    });

    return () => {
      // Cleared first, so that the handle and late option updates find no editor instead of a
      // disposed one.
      shown.current = null;
      created.dispose();
    };
  }, []);

  // Has to stay below the effect that creates the editor: effects run in the order they are
  // written, and this one needs `shown` to be set.
  useLayoutEffect(() => {
    shown.current?.setModel({ original: originalModel, modified: modifiedModel });
  }, [originalModel, modifiedModel]);

  // A model may already exist under the id with another text, so the props are also applied on the
  // first showing, not just on a change.
  useEffect(() => replaceText(originalModel, original), [originalModel, original]);
  useEffect(() => replaceText(modifiedModel, modified), [modifiedModel, modified]);

  useOptionUpdates(getOptions, (options) => shown.current?.updateOptions(options), props);
  useTabSize(getModifiedModel);

  return <div ref={element} className={cssNames("MonacoEditor", className)} style={style} />;
};

/** An equal text is left alone, and with it the cursor. */
const replaceText = (model: editor.ITextModel, text: string) => {
  // When the user types "a: 20", the same text comes back as a prop and ends here. `setValue`
  // would also clear what can be undone.
  if (model.getValue() !== text) {
    model.setValue(text);
  }
};

/** Shows beside each other what a text was and what it is now, and lets the user change it further. */
export const MonacoDiffEditor = getInjectableComponent<MonacoDiffEditorProps>({
  id: "monaco-diff-editor-component",
  Component: (props) => {
    const monaco = useMonaco();

    // A component of its own, so that its hooks run only with Monaco at hand. The box has the same
    // class and style, which keeps the place of the editor while it loads.
    return monaco ? (
      <LoadedDiffEditor {...props} monaco={monaco} />
    ) : (
      <div className={cssNames("MonacoEditor", props.className)} style={props.style} />
    );
  },
});
