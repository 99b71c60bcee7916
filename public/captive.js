// Opens the app once the user has signed in in another browser tab. Until then, the page reloads every second.
if (localStorage.getItem('IdToken')) location.replace('/');
else setTimeout(() => location.reload(), 1000);
