/** One-time code that the sandbox always sends and accepts. */
export const CODE = '123456';

/** Message that was sent to a customer's phone or mailbox. */
export interface Message {
  /** Receiver of the message: a phone number with the dialling prefix, or an e-mail address. */
  to: string;
  text: string;
  code?: string;
  link?: string;
}

type Purpose =
  | 'sign in'
  | 'second factor'
  | 'sign up'
  | 'new password'
  | 'forgotten password'
  | 'link a line'
  | 'pay an order'
  | 'pay from a line'
  | 'payment account'
  | 'contact'
  | 'sign-in name';

export class Messages {
  readonly sent: Message[] = [];
  private readonly codes = new Set<string>();

  send(message: Message): void {
    this.sent.push(message);
  }

  sendCode(purpose: Purpose, to: string): void {
    this.codes.add(`${purpose}: ${to}`);
    this.send({ to, text: `Tu código de Kelda es ${CODE}`, code: CODE });
  }

  /** Checks a one-time code. Each code is valid once, for one purpose and one phone number or e-mail address (`to`). */
  useCode(purpose: Purpose, to: string, code: unknown): boolean {
    return code === CODE && this.codes.delete(`${purpose}: ${to}`);
  }
}
