# Without both methods a web view lets no page have the whole screen.
.class public Lcom/quillmere/reader/BookScreen;
.super Landroid/webkit/WebChromeClient;

.field private final activity:Lcom/quillmere/reader/BookActivity;

.method public constructor <init>(Lcom/quillmere/reader/BookActivity;)V
    .registers 2
    invoke-direct {p0}, Landroid/webkit/WebChromeClient;-><init>()V
    iput-object p1, p0, Lcom/quillmere/reader/BookScreen;->activity:Lcom/quillmere/reader/BookActivity;
    return-void
.end method

.method public onShowCustomView(Landroid/view/View;Landroid/webkit/WebChromeClient$CustomViewCallback;)V
    .registers 4
    iget-object v0, p0, Lcom/quillmere/reader/BookScreen;->activity:Lcom/quillmere/reader/BookActivity;
    invoke-virtual {v0, p1, p2}, Lcom/quillmere/reader/BookActivity;->enterWholeScreen(Landroid/view/View;Landroid/webkit/WebChromeClient$CustomViewCallback;)V
    return-void
.end method

.method public onHideCustomView()V
    .registers 2
    iget-object v0, p0, Lcom/quillmere/reader/BookScreen;->activity:Lcom/quillmere/reader/BookActivity;
    invoke-virtual {v0}, Lcom/quillmere/reader/BookActivity;->leaveWholeScreen()V
    return-void
.end method
