// Script of a page that only shows a spinner: it opens the app once the user has signed in in another browser tab.
// Until then, it reloads the page every second.
if (localStorage.getItem('IdToken')) location.replace('/');
else setTimeout(() => location.reload(), 1000);
