/** The server that answers in place of the development server, by the address that is asked for. */
declare const proxy: Record<string, { target: string; changeOrigin: boolean }>;
export default proxy;
