/** Function that controls the chat widget of the help centre. The widget's script adds this function to the page. */
export interface ChatWidget {
  (target: 'messenger', command: 'show' | 'hide' | 'open' | 'close' | 'logoutUser'): void;
  (target: 'messenger', command: 'loginUser', giveToken: (take: (token: string) => void) => void): void;
  (target: 'messenger:on', event: 'open' | 'close', listener: () => void): void;
  (target: 'messenger:on', event: 'unreadMessages', listener: (count: number) => void): void;
}

declare global {
  interface Window {
    zE?: ChatWidget;
  }
}

export function loadChatWidget(src: string): Promise<ChatWidget | undefined> {
  const script = Object.assign(document.createElement('script'), { id: 'ze-snippet', src });
  return new Promise((resolve) => {
    script.onload = () => resolve(window.zE);
    script.onerror = () => {
      script.remove();
      resolve(undefined);
    };
    document.head.append(script);
  });
}
