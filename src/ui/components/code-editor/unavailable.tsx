import { type ReactNode, useEffect, useId } from "react";
import { Button } from "#ui/components/buttons/button.tsx";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { Div } from "#ui/elements/elements.ts";
import { MonacoEditor } from "./monaco-editor.tsx";
import { disposeOfTextModel } from "./text-models.ts";

/** To be read and copied. */
const ReadOnlyText = ({ text }: { readonly text: string }) => {
  const id = useId();

  useEffect(() => () => disposeOfTextModel(id), [id]);

  return <MonacoEditor id={id} value={text} readOnly style={{ height: "100%" }} />;
};

/** Takes the place of an editor of what can't be read now, and has what the user has typed there. */
export const Unavailable = ({
  typedText,
  tryAgain,
  children,
}: {
  readonly typedText: string | undefined;
  /** Nothing while it is still being read. */
  readonly tryAgain?: () => unknown;
  /** What is said in its place. */
  readonly children: ReactNode;
}) =>
  typedText === undefined ? (
    <InfoPanel>{children}</InfoPanel>
  ) : (
    <Div $flex={{ direction: "vertical" }} $height="full">
      <InfoPanel $height={undefined} $padding="s">
        {children}
        {tryAgain && <Button plain label="Try again" $onClick={() => tryAgain()} />}
      </InfoPanel>
      <Div $flexChild $style={{ minHeight: 0 }}>
        <ReadOnlyText text={typedText} />
      </Div>
    </Div>
  );
