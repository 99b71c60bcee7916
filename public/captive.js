// Opens the app as soon as a session is stored.
if (localStorage.getItem('IdToken')) location.replace('/');
else setTimeout(() => location.reload(), 1000);
